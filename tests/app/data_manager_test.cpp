/*
 * Checks when tracked data is written, that it is read back, and what becomes of damaged text. The
 * three managers act like three starts of the app that share nothing but the preferences.
 */
#include "app/data_manager.h"

#include "engine/base/preferences.h"

struct CollectionData : PersistentDataBase {
    std::vector<int> Found{1, 2, 3};
    std::string Best = "none";
    std::string DataId() const override { return "CollectionData"; }
    FIELDS(PersistentDataBase, Found, Best)
};

TEST(DataManager, KeepsObjectsAndSurvivesDamage) {
    Preferences::removeAll();
    const auto tracked = [](DataManager& manager) {
        manager.AddDataToTrack(std::make_shared<CollectionData>());
        return manager.GetData<CollectionData>();
    };
    DataManager first;
    const auto data = tracked(first);
    first.Tick();
    // Nothing was flagged as dirty, so the first Tick wrote nothing.
    EXPECT_FALSE(Preferences::has("CollectionData"));
    data->Found = {7};
    data->IsDirty = true;
    first.Tick();
    EXPECT_FALSE(data->IsDirty);

    DataManager second;
    EXPECT_EQ(tracked(second)->Found, std::vector<int>{7});
    Preferences::setText("CollectionData", R"({"Found": [8], "Best": {"not": "a text"}})");
    DataManager third;
    // One unreadable field spoils the whole object: Found returns to its defaults although its own
    // 8 could be read.
    EXPECT_EQ(tracked(third)->Found, (std::vector<int>{1, 2, 3}));
}
