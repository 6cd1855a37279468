/*
 * Checks the grabber's content and finds its asset catalog. Each check returns one text for each
 * problem it reports, and an empty list when it found none.
 */
#include "features/meta/grabber/grabber_data.h"

#include "engine/base/format.h"
#include "engine/scene/template.h"
#include "features/meta/grabber/items.h"

std::vector<std::string> ScriptableGrabberConfig::faults() const {
    // With a HandSpeed of 0 the arm would never get home, and HandAnimating would block drags for
    // good.
    if (JoystickSensitivity > 0 && HandSpeed > 0 && CameraFollowSpeed > 0) return {};
    return {"the sensitivity and both speeds must be above 0"};
}

std::vector<std::string> ScriptableGrabberLevelProgressionConfig::faults() const {
    std::vector<std::string> faults;
    if (Levels.empty()) faults.push_back("there is no level");
    for (const LevelInfo& level : Levels) {
        const std::string& name = level.LevelRef.address();
        const auto asset = AssetLibrary::load<Template>(name);
        // A level ends when its last gem is gone, so one without a gem could never be completed.
        if (!asset || !asset->get<Grabber::LevelView>() || !asset->root().getBelow<Grabber::TargetView>(true))
            faults.push_back("\"" + name + "\" is no level with a gem");
    }
    for (const std::int32_t number : DontRepeatLevels) {
        // With 10 levels, 1 to 10 pass while 0 and 11 are reported.
        if (number < 1 || number > std::ssize(Levels))
            faults.push_back("there is no level " + toText(number) + " to leave out");
    }
    return faults;
}

GrabberAddressableAssetsCatalog& GrabberAddressableAssetsCatalog::current() {
    // Loaded at the first call and kept from then on. An asset of another type makes the cast
    // below throw.
    static const auto catalog = AssetLibrary::mustLoad(assetKind<DataAsset>(), "GrabberAssets");
    return dynamic_cast<GrabberAddressableAssetsCatalog&>(*catalog);
}

std::vector<std::string> GrabberAddressableAssetsCatalog::faults() const {
    std::vector<std::string> faults;
    for (const Field& field : fieldsOf(*this)) {
        // The cast is unchecked, so each member listed in the catalog's FIELDS must be an
        // AssetReference.
        if (!static_cast<const AssetReference*>(field.in(*this))->hasValidKey())
            faults.push_back(std::string(field.name) + " names no asset");
    }
    return faults;
}
