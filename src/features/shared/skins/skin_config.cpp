/*
 * Answers the wardrobe's questions about prices, cells and page groups, and checks its content for
 * mistakes. GetSkins joins the four lists into one, on which both checks run. Each check collects
 * every fault as text instead of stopping at the first, and the skins' check relies on hasLook and
 * shows to tell whether a skin can be drawn and reached.
 */
#include "features/shared/skins/skin_config.h"

#include "features/shared/settings/coilvane_config.h"
#include "features/shared/skins/skin_cell.h"
#include "framework/helpers/sequences.h"
#include "framework/helpers/text_list.h"

std::vector<SkinUnlockType> SkinsOnPage::shownTypes() const {
    std::vector<SkinUnlockType> types;
    // Adds the one by which entries stand too low: Disabled (-1) shows Money (0), and Progress (3)
    // shows Buy (4).
    for (const SkinUnlockType entry : SkinUnlock) types.push_back(SkinUnlockType(std::int32_t(entry) + 1));
    return types;
}

std::vector<std::shared_ptr<SkinData>> ScriptableCoilvaneSkinsConfig::GetSkins() const {
    std::vector<std::shared_ptr<SkinData>> all(SnakeSkins.begin(), SnakeSkins.end());
    all.insert(all.end(), Accessories.begin(), Accessories.end());
    all.insert(all.end(), Environments.begin(), Environments.end());
    all.insert(all.end(), Sounds.begin(), Sounds.end());
    // Empty slots of the lists are dropped here, so callers may use each pointer without a test.
    std::erase(all, nullptr);
    return all;
}

// The skin that a player starts with counts as owned, so the first one bought costs the base price.
std::int32_t PrefabSkinConfig::priceWith(std::int32_t owned) const {
    // A listed price wins over the formula. Without one, the default 300 and 150 give 300 with one
    // skin owned and 300 + 150 * 2 = 600 with three. The floor of 0 keeps negative settings from
    // paying the player.
    const std::int32_t* listed = GetAtIndexClamped(SpecificThemeCost, owned - 1);
    return std::max(listed ? *listed : BaseThemeCost + ThemeCostIncrease * (owned - 1), 0);
}

const TemplateOf<SkinSelectionBase>& PrefabSkinConfig::cellFor(SkinUnlockType type) const {
    // The first entry for a type counts; a type without an entry gets the default cell.
    const auto found = std::ranges::find(SelectionTemplates, type, &SkinScreenViewConfig::Type);
    return found == SelectionTemplates.end() ? DefaultSelectionTemplate : found->Base;
}

// --- for the content check ---

template <class Catalogue, class List, class Value, class ValueOf>
static bool lists(const std::shared_ptr<Catalogue>& catalogue, List Catalogue::* list, Value value,
                  ValueOf valueOf) {
    // A missing catalogue lists nothing, so its skins are reported instead of crashing the check.
    return catalogue && std::ranges::count((*catalogue).*list, value, valueOf) > 0;
}

static bool hasLook(const SkinData& skin) {
    const ScriptableCoilvaneConfig& game = *Configs::Coilvane;
    if (const auto* snake = dynamic_cast<const SnakeSkinData*>(&skin))
        return SnakeSkinService::GetSnakeSkin(snake->Skin) != nullptr;
    if (const auto* hat = dynamic_cast<const AccessorySkinData*>(&skin)) {
        // Wearing nothing is a skin too, and it needs no catalogue entry.
        return hat->Accessory == AccessoryEnum::None ||
               lists(game.AccessoryCatalog, &AccessoryCatalog::Catalog, hat->Accessory,
                     &Accessory::EnumValue);
    }
    if (const auto* place = dynamic_cast<const EnvironmentSkinData*>(&skin))
        return lists(game.EnvironmentsCatalog, &EnvironmentsCatalog::Environments, place->Environment,
                     &Environment::EnumValue);
    // Only sounds are left here. The cast to a reference throws std::bad_cast for any other class,
    // so a new kind of skin needs a branch above.
    return dynamic_cast<const SoundSkinData&>(skin).SoundClip != nullptr;
}

static bool shows(const SkinPage& page, const SkinData& skin) {
    // Skins of these two types may be absent from the pages without being a fault.
    if (skin.UnlockType == SkinUnlockType::Instagram || skin.UnlockType == SkinUnlockType::Disabled)
        return true;
    return page.Type == skin.Type() && std::ranges::count(page.Skins.shownTypes(), skin.UnlockType) > 0;
}

std::vector<std::string> ScriptableCoilvaneSkinsConfig::faults() const {
    std::vector<std::string> found;
    std::set<std::string> ids;
    std::map<std::string, bool> hasDefault;
    for (const auto& skin : GetSkins()) {
        const auto unless = [&](bool holds, const char* fault) {
            if (!holds) found.push_back("the skin \"" + skin->Id + "\" " + fault);
        };
        // find_first_of looks for either character, so a comma or a blank alone makes the id a
        // fault.
        unless(!skin->Id.empty() && skin->Id.find_first_of(", ") == std::string::npos,
               "has an id that can't be stored");
        // insert fails for an id already in the set, so the second skin is reported and not the
        // first.
        unless(ids.insert(skin->Id).second, "stands there twice");
        unless(skin->Icon != nullptr, "has no icon");
        unless(hasLook(*skin), "is in no catalogue");
        unless(std::ranges::any_of(SkinPages, [&](const SkinPage& page) { return shows(page, *skin); }),
               "is on no page");
        // The entry is created as false even by a locked skin, so a type with no default shows up
        // below. A type without skins has no entry and isn't reported.
        hasDefault[skin->Type()] |= skin->UnlockedByDefault;
    }
    for (const auto& [type, has] : hasDefault) {
        if (!has) found.push_back("no skin of the type " + type + " is unlocked by default");
    }
    return found;
}

std::vector<std::string> PrefabSkinConfig::faults() const {
    std::vector<std::string> found;
    if (MinProgress < 1 || MinProgress >= MaxProgress)
        found.emplace_back("MinProgress must lie between 0 and MaxProgress");
    // The maximum is never drawn: 20 and 61 give 20 to 60, and equal bounds would leave nothing to
    // draw.
    if (ChestMinCurrency >= ChestMaxCurrency)
        found.emplace_back("ChestMinCurrency must lie below ChestMaxCurrency");
    if (SkinUnlockOrder.find(' ') != std::string::npos)
        found.emplace_back("SkinUnlockOrder must hold no blanks");
    const std::vector<std::string_view> ordered = splitList(SkinUnlockOrder);
    for (const auto& skin : Configs::CoilvaneSkins->GetSkins()) {
        // For these two types UnlockOrder holds an amount, which a place in the list would replace
        // at start.
        const bool isAmount =
            skin->UnlockType == SkinUnlockType::Buy || skin->UnlockType == SkinUnlockType::Time;
        if (isAmount && std::ranges::count(ordered, skin->Id) > 0)
            found.push_back("SkinUnlockOrder would overwrite the price or the wait of \"" + skin->Id + "\"");
    }
    return found;
}
