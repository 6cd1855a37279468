/*
 * Checks how assets are shared, announced and released, and that settings can be loaded anew.
 * Content supplies the files and gathers the complaints, while the App fixture supplies the frames
 * in which loading goes on.
 */
#include "engine/content.h"
#include "framework/app.h"
#include "framework/helpers/assets_loader_service.h"

using testing::ElementsAre;

TEST_F(App, AReferenceIsLoadedOnceAndReleasedWithItsCategory) {
    using Loads = AssetsLoaderService;
    const std::string settings = R"({"type": "ScriptableAppConfig"})";
    const Content content({{"data/A.json", settings}, {"data/B.json", settings}});
    std::vector<std::string> diary;
    Loads::OnAssetLoaded += [&](const AssetReference& each) { diary.push_back("+" + each.address()); };
    Loads::OnAssetUnloaded += [&](const AssetReference& each) { diary.push_back("-" + each.address()); };

    const AssetReference a("A"), b("B"), nothing("C");
    const auto loading = Loads::LoadAssetAsync<DataAsset>(a, "town");
    // The asset is asked for a second time while the first request is still under way. Both must
    // give the same object, and the diary must show a single "+A".
    const auto atOnce = Loads::LoadAsset<DataAsset>(a, "town");
    Loads::LoadAssetAsync<DataAsset>(b);
    frames(2);
    EXPECT_TRUE(atOnce && atOnce == loading.result());
    // The missing asset is replaced by the fallback here and by null in the next line, and the two
    // calls leave one complaint between them.
    EXPECT_EQ(Loads::TryLoadAssetAsync(nothing, atOnce).result(), atOnce);
    EXPECT_EQ(Loads::LoadAssetAsync<DataAsset>(nothing).result(), nullptr);
    EXPECT_THAT(content.complaints, ElementsAre("Invalid addressable reference: C"));

    Loads::ReleaseAssetsCategory("town");
    EXPECT_FALSE(a.handle().isValid());
    // B was loaded without a category, so releasing "town" left it alone.
    Loads::ReleaseAll();
    EXPECT_THAT(diary, ElementsAre("+A", "+B", "-A", "-B"));
    // The listeners hold a reference to the local diary and have to go before it does.
    Loads::OnAssetLoaded = Loads::OnAssetUnloaded = {};
}

TEST_F(App, SettingsThatAreLoadedAgainAreAsTheyWereWritten) {
    const Content content(
        {{"data/ScriptableAppConfig.json", R"({"type": "ScriptableAppConfig", "AdFreeSkips": 9})"}});
    for (int time = 0; time < 2; ++time) {
        ConfigCatalog::RemoveConfig<ScriptableAppConfig>();
        // The increment changes the loaded object, so a second 9 shows that it was read again and
        // not kept.
        EXPECT_EQ(Configs::App->AdFreeSkips++, 9);
    }
}
