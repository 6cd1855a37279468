/*
 * Loads data assets and templates from JSON texts and checks their values, the complaints and the
 * handles around them. A Content supplies the files and gathers the complaints, so it has to exist
 * before anything is loaded. AssetLibrary::load answers at once, while a load from Addressables
 * stays unfinished until someone waits for it or Inbox::deliver() runs.
 */
#include "engine/scene/addressables.h"

#include "engine/base/inbox.h"
#include "engine/content.h"
#include "engine/scene/data_asset.h"
#include "engine/scene/template.h"

using testing::ElementsAre;

namespace {

struct TestReward : Record {
    int Amount = 1;
    FIELDS(Record, Amount)
};
// Chosen in JSON by a "type" of this name; a reward without one is a plain TestReward.
struct TestSkinReward : TestReward {
    std::string Skin;
    FIELDS(TestReward, Skin)
};
struct TestConfig : DataAsset {
    std::string Title = "?";
    std::vector<std::shared_ptr<TestReward>> Rewards;
    std::shared_ptr<TestConfig> Next;
    TemplateOf<SceneObject> Popup;
    AssetReference Icon;
    FIELDS(DataAsset, Title, Rewards, Next, Popup, Icon)
};

// Names can leave out the folder: "Offers" and "shop/Offers" find the same asset. A template and a
// data asset are told apart by the type that asks.
const Content::Files ShopFiles = {
    {"templates/shop/Offer.json", "{}"},
    {"data/shop/Offers.json", R"({
        "type": "TestConfig", "Title": "Offers", "Popup": "Offer", "Icon": "Offer",
        "Rewards": [{"Amount": 5}, {"type": "TestSkinReward", "Skin": "gold"}]
    })"},
    {"data/Winter.json", R"({"base": "Offers", "Title": "Winter", "Next": "Offers"})"},
};

}  // namespace

TEST(DataAsset, AVariantWritesWhatDiffers) {
    const Content content(ShopFiles);
    const auto winter = AssetLibrary::load<TestConfig>("Winter");
    const auto offers = AssetLibrary::load<TestConfig>("shop/Offers");
    EXPECT_THAT(content.complaints, ElementsAre());
    EXPECT_EQ(winter->name(), "Winter");
    EXPECT_EQ(winter->Title, "Winter");
    EXPECT_EQ(winter->Next, offers);
    EXPECT_EQ(winter->Popup, offers->Popup);
    // Next is the shared asset itself, but the rewards taken over from the base are copies, so
    // writing 7 here leaves 5 in offers.
    winter->Rewards.at(0)->Amount = 7;
    EXPECT_EQ(offers->Rewards.at(0)->Amount, 5);
    EXPECT_EQ(dynamic_cast<TestSkinReward&>(*winter->Rewards.at(1)).Skin, "gold");
}

TEST(DataAsset, NamesEachFaultWithItsLine) {
    Content content(Content::Files{{"data/Bad.json", R"({"type": "TestConfig",
        "Title": 3, "Rewards": [{"Amuont": 5}],
        "Icon": "Gone",
        "Next": "Bad"})"},
                                   {"data/Odd.json", "{\"type\": \"Odd\"}"},
                                   {"data/Torn.json", "{\n\"type\": "}});
    // Wrong fields cost only their own values, so Bad still loads; an unknown class, a torn text
    // or a missing file gives null.
    EXPECT_NE(AssetLibrary::load<TestConfig>("Bad"), nullptr);
    EXPECT_EQ(AssetLibrary::load<TestConfig>("Odd"), nullptr);
    EXPECT_EQ(AssetLibrary::load<TestConfig>("Torn"), nullptr);
    EXPECT_EQ(AssetLibrary::load<TestConfig>("Missing"), nullptr);
    EXPECT_THAT(content.complaints,
                ElementsAre("Bad.json:2: Title: a text was expected, not 3",
                            "Bad.json:2: TestReward has no field \"Amuont\"",
                            "Bad.json:3: there is no asset \"Gone\"", "DataAsset \"Bad\" needs itself",
                            "Odd.json:1: there is no class \"Odd\" of data assets",
                            "Torn.json:2: the text ends too early", "There is no DataAsset \"Missing\""));
}

TEST(Addressables, AWaitingLoadGivesTheSameObjectAndReleaseTakesItFromNobody) {
    const Content content(ShopFiles);
    AssetLoad later = Addressables::load<TestConfig>("Offers");
    EXPECT_FALSE(later.isDone());
    AssetLoad now = Addressables::load<TestConfig>("shop/Offers");
    const auto asset = now.wait<TestConfig>();
    ASSERT_NE(asset, nullptr);
    // Waiting finished only the load waited for; the other one, though for the same asset, needs
    // the inbox.
    EXPECT_FALSE(later.isDone());
    const Task<> arrival = later.task();
    Inbox::deliver();
    EXPECT_TRUE(arrival.isDone());
    EXPECT_EQ(later.status(), AssetLoad::Status::Succeeded);
    EXPECT_EQ(later.result<TestConfig>(), asset);

    // Copies share one handle, so releasing the copy ends "now" as well, while the separate load
    // "later" still gives the asset.
    AssetLoad copy = now;
    copy.release();
    EXPECT_FALSE(now.isValid());
    AssetLibrary::forgetUnused();
    EXPECT_EQ(later.result<TestConfig>()->Title, "Offers");
}

TEST(Addressables, ReferencesShareOneLoadAndFailuresReachTheHandler) {
    const Content content(ShopFiles);
    AssetReference reference("Offer");
    EXPECT_TRUE(reference.hasValidKey());
    EXPECT_FALSE(AssetReference("Gone").hasValidKey());
    EXPECT_FALSE(AssetReference().hasValidKey());
    // The copy shares the load with its origin, so a release through one ends it for both; the
    // next load starts anew.
    AssetReference same = reference;
    const AssetLoad load = reference.load<Template>();
    EXPECT_EQ(same.load<Template>(), load);
    same.release();
    EXPECT_FALSE(reference.handle().isValid());
    EXPECT_NE(reference.load<Template>().wait<Template>(), nullptr);

    AssetLoad label = Addressables::loadLabel("shop");
    label.wait();
    // The folder "shop" serves as the label: it holds one template and one data asset, while
    // Winter lies outside.
    EXPECT_EQ(label.results().size(), 2u);

    std::string heard;
    Addressables::onError([&](const AssetLoad& failed, const std::exception& error) {
        heard = failed.address() + ": " + error.what();
    });
    const AssetLoad gone = Addressables::load<Template>("Gone");
    gone.wait();
    // The handler writes to the local string, so it is taken away before that string goes out of
    // scope.
    Addressables::onError(nullptr);
    EXPECT_EQ(gone.status(), AssetLoad::Status::Failed);
    EXPECT_EQ(heard, "Gone: There is no Template \"Gone\"");
}
