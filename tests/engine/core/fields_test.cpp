/*
 * Reads a record from JSON, writes it, parses the written text into a second record and compares
 * the two written forms. The fields cover nested, optional, polymorphic and 64-bit values.
 */
#include "engine/core/fields.h"

#include "engine/base/json.h"

struct Inner : Record {
    int Count = 3;
    FIELDS(Record, Count)
};
struct Outer : Inner {
    std::vector<Inner> Items;
    std::map<std::string, float> Prices;
    std::shared_ptr<Inner> Chosen;
    std::optional<bool> Known;
    Vector2 Place;
    std::int64_t Big = 0;
    FIELDS(Inner, Items, Prices, Chosen, Known, Place, Big)
};

TEST(Fields, RecordsSurviveTheirText) {
    const Json text = Json::parse(R"({
        "Count": 1, "Items": [{"Count": 2}], "Prices": {"a": 0.1}, "Chosen": {"type": "Outer", "Known": true},
        "Place": [1, 2], "Big": 9007199254740993, "Unknown": {}
    })");
    Outer record;
    read(record, text);
    EXPECT_EQ(record.Items.at(0).Count, 2);
    // The "type" entry decides what is created, though the field is declared as a pointer to
    // Inner.
    EXPECT_NE(dynamic_cast<Outer*>(record.Chosen.get()), nullptr);
    // This is 2^53 + 1, which a double would round to 9007199254740992.
    EXPECT_EQ(record.Big, 9007199254740993);
    const Json written = write(record);
    Outer again;
    read(again, Json::parse(written.text()));
    EXPECT_EQ(write(again), written);
    EXPECT_THROW(read(again, Json::parse(R"({"Count":"many"})")), JsonError);
}
