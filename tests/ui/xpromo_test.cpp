/*
 * Checks that a tile made from its template goes from one configured film to the next and back to
 * the first, and that a link is built with its parts escaped. Both tests replace the shared config
 * before using it and remove it at the end, so it doesn't reach other tests.
 */
#include "engine/canvas/ui_canvas.h"
#include "engine/core/asset_library.h"
#include "engine/engine.h"
#include "engine/platform/phone.h"
#include "engine/scene/template.h"
#include "ui/screens/xpromo_view.h"

TEST(XpromoTile, PlaysOneFilmAfterAnother) {
    auto config = std::make_shared<ScriptableXpromoConfig>();
    for (const char* name : {"Ants", "Bees"}) {
        XpromoEntry& entry = config->XpromoEntries.emplace_back();
        entry.Name = name;
        entry.VideoClip = std::make_shared<Film>();
        entry.VideoClip->frames = {{std::make_shared<Sprite>(), 0.5f}};
    }
    ConfigCatalog::OverrideConfig(std::move(config));
    SceneObject& canvas = SceneObject::create("canvas");
    canvas.add<UiCanvas>();
    const auto& tile = *AssetLibrary::load<Template>("XpromoTile")->instantiate(&canvas).get<XpromoView>();
    const auto titleAfter = [&](int frames) {
        while (frames-- > 0) Engine::frame(1.0 / 60);
        return tile.Title->text();
    };

    // Each film has one frame of 0.5 s. After 35 frames, 0.58 s, the second plays; after 65, 1.08
    // s, the first is back.
    const std::string first = titleAfter(0);
    EXPECT_NE(titleAfter(35), first);
    EXPECT_EQ(titleAfter(30), first);
    canvas.destroyNow();
    ConfigCatalog::RemoveConfig<ScriptableXpromoConfig>();
}

TEST(XpromoLink, TellsWhoSendsAndKeepsItsPartsApart) {
    auto config = std::make_shared<ScriptableXpromoConfig>();
    config->TrackerHost = "links.example";
    ConfigCatalog::OverrideConfig(std::move(config));
    EXPECT_EQ(BuildAttributedXpromoUrl("a b&c"),
              "https://links.example/a%20b%26c?campaign=xpromo&adgroup=com.coilvane.game_" +
                  std::string(Phone::version()) + "&creative=-1&gps_adid=" + Phone::advertisingId());
    ConfigCatalog::RemoveConfig<ScriptableXpromoConfig>();
}
