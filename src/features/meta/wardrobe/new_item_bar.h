// How many levels are left until something new comes onto the board.
//
// The bar stands on the popup of a won level, where that level isn't counted yet: it shows the count as it
// is, and then adds the step.
#pragma once

#include "engine/canvas/layouts.h"
#include "engine/canvas/picture.h"
#include "engine/canvas/text_box.h"
#include "engine/canvas/ui_group.h"
#include "engine/scene/checked_content.h"
#include "engine/scene/data_asset.h"
#include "engine/scene/routine.h"
#include "engine/scene/tween.h"

enum class LevelItem : std::int32_t { None, Trap, Tube, KeyLock, Bomb, Propeller, MultiLock, Carnivore };
inline const char* enumNames(LevelItem) {
    return "None, Trap, Tube, KeyLock, Bomb, Propeller, MultiLock, Carnivore";
}

struct ItemUnlockInfo final : Record {
    LevelItem item = LevelItem::None;
    std::int32_t level = 0;  // so many are completed when it comes
    FIELDS(Record, item, level)
};

struct LevelSetNewItems final : Record {
    std::int32_t levelSet = 0;
    std::vector<ItemUnlockInfo> items;  // by rising level
    FIELDS(Record, levelSet, items)
};

struct NewItemUnlockProgress {
    LevelItem item;
    std::int32_t levelStart, levelUnlock;
};

struct NewItemsUnlockConfig final : DataAsset, CheckedContent {
    std::vector<LevelSetNewItems> sets;
    FIELDS(DataAsset, sets)

    static std::shared_ptr<NewItemsUnlockConfig> Load();
    bool Save() const;  // among the game's files, for whoever edits the table
    std::optional<NewItemUnlockProgress> GetUnlockProgress(std::int32_t levelSet,
                                                           std::int32_t currentLevel) const;
    std::vector<std::string> faults() const override;
};

struct UnlockItemIconInfo final : Record {
    LevelItem item = LevelItem::None;
    std::shared_ptr<Sprite> icon;
    float angle = 0;  // degrees
    FIELDS(Record, item, icon, angle)
};

class NewItemBar final : public Behaviour {
public:
    Ref<SceneObject> root, ribbon;
    Ref<UiGroup> canvasGroup;
    Ref<TextBox> counterLabel;
    Ref<Picture> itemIcon, itemBackground, progressBar;
    Color normal, filled;  // behind the icon, before and at the last level
    float showDelay = 0;   // seconds
    std::vector<UnlockItemIconInfo> icons;
    std::shared_ptr<Sprite> ComingSoonSprite;
    FIELDS(Behaviour, root, ribbon, canvasGroup, counterLabel, itemIcon, itemBackground, progressBar, normal,
           filled, showDelay, icons, ComingSoonSprite)

    static bool BarUnlocked();

protected:
    void whenCreated() override { config_ = NewItemsUnlockConfig::Load(); }
    void whenEnabled() override;
    void whenDisabled() override { showing_.kill(); }

private:
    bool hasRoom() const;
    Routine show();
    void showStep(const NewItemUnlockProgress& progress, TweenSequence& sequence);
    void showIcon(std::shared_ptr<Sprite> icon, float angle);
    void showComingSoon();

    std::shared_ptr<NewItemsUnlockConfig> config_;
    Tween showing_;
};
