/*
 * Offers a locked skin for a rewarded video after the player goes on from a level, and tells him
 * when his coins don't suffice. The system watches flags of the game context each frame, and when
 * an offer is due it notes the level in the saved data, picks a skin and opens the popup by a
 * delayed call. That popup asks for the video, grants the skin by its id and cheers.
 */
#include "features/meta/wardrobe/skin_popups.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/skins/skin_config.h"
#include "features/shared/skins/skin_service.h"
#include "framework/helpers/sequences.h"
#include "framework/saving/user_data.h"
#include "ui/modal/opening_views.h"

// Players have it stored with this spelling.
static constexpr const char* PreviousLevelKey = "RewardedGifitPopup.PreviousLevelKey";

void TriggerRewardedPopupSkinSystem::Initialize() {
    previousLevelOffer_ = UserData::Instance().GetInt(PreviousLevelKey);
}

// An advertisement or a question may stand between the player's tap and the count of his level.
void TriggerRewardedPopupSkinSystem::Execute() {
    // A level without a type counts as normal. The tap is remembered because the level may still
    // be complete in this frame; the exchange below clears it, so one tap leads to one check.
    if (game().isLevelContinueTrigger())
        hasContinued_ = !game().hasLevelType() || game().levelType().Value == LevelKind::Normal;
    if (!game().isLevelComplete() && std::exchange(hasContinued_, false)) offerIfDue();
}

void TriggerRewardedPopupSkinSystem::offerIfDue() {
    const PrefabSkinConfig& config = *Configs::Skin;
    if (!config.AllowRewardedPopUpSkins) return;
    if (config.RewardedPopupSkinsStartLevel < 0 || config.RewardedPopupSkinsLevelInterval < 0)
        return logWarning("Skins", "The levels at which skins are offered can't be negative");
    const std::int32_t completed = LevelService::CompletedLevels();
    // The index counts offers from 0, and a negative one means that none falls on this number of
    // completed levels.
    const std::int32_t index = GetIndexInIntervalSequence(completed, config.RewardedPopupSkinsStartLevel,
                                                          config.RewardedPopupSkinsLevelInterval);
    if (index < 0 || previousLevelOffer_ == LevelService::CurrentLevel() || game().isFirstPopUpShown())
        return;

    // Noted before a skin is looked for, so the offer counts as made even if there is none to
    // give.
    previousLevelOffer_ = completed;
    UserData::Instance().SetInt(PreviousLevelKey, completed);
    GameEntity* skin = skinOfOffer(index);
    if (!skin) return;
    game().isFirstPopUpShown(true);
    opening_ = callLater(nullptr, 0, [skin] { offer(*skin); }).realTime();
}

// A snake, a hat, a place, and round again while there are any.
static std::vector<GameEntity*> offeredSkins() {
    constexpr std::string_view Types[] = {SkinType::SnakeSkin, SkinType::Accessory, SkinType::Environment};
    // Each skin gets its round within its own type, and the stable sort keeps the order of Types
    // inside a round. Snakes A, B, C, hat D and places E, F come out as A D E B F C. Unlocked
    // skins stay in the list, so unlocking one doesn't shift the others.
    std::vector<std::pair<int, GameEntity*>> byRound;
    for (const std::string_view type : Types) {
        int round = 0;
        for (GameEntity& skin : game().GetEntities(GameMatcher::SkinType())) {
            if (skin.skinType().Value == type &&
                skin.skinUnlockType().Value == SkinUnlockType::RewardedPopups)
                byRound.emplace_back(round++, &skin);
        }
    }
    std::ranges::stable_sort(byRound, {}, &std::pair<int, GameEntity*>::first);
    std::vector<GameEntity*> skins;
    for (const auto& [round, skin] : byRound) skins.push_back(skin);
    return skins;
}

GameEntity* TriggerRewardedPopupSkinSystem::skinOfOffer(std::int32_t index) {
    const std::vector<GameEntity*> skins = offeredSkins();
    if (skins.empty()) return nullptr;
    const auto isLocked = [](const GameEntity* skin) { return !skin->isSkinUnlocked(); };
    // With 5 skins, offer 7 starts at 7 % 5 = 2 and takes the first locked one from there to the
    // end. The modulo relies on the check for an empty list above.
    const auto next = std::find_if(skins.begin() + index % std::ssize(skins), skins.end(), isLocked);
    if (next != skins.end()) return *next;
    return isLocked(skins.front()) ? skins.front() : nullptr;
}

void TriggerRewardedPopupSkinSystem::offer(GameEntity& skin) {
    CreateGamePopup(game(), "RewardedSkinOfferPopup").AddRewardedSkinEntity(&skin);
}

// --- the offer ---

void BaseRewardedPopupSkinUiView::enter(TweenSequence& entrance) {
    SkinPresentationPopup::enter(entrance);
    ItemUnlockText->localScale({});
    entrance.callAt(0.9f, [this] {
        pulse_ = Tween::scale(ClaimButton, 0.2f, 1).relative().ease(Ease::InOutQuad).yoyo();
    });
}

void BaseRewardedPopupSkinUiView::claim(const std::string& skinId) {
    const Action leave = whileOpen([this] { Close(); });
    // Holds the id and not the popup, so a watched video grants the skin even if the popup has
    // closed meanwhile.
    const auto answer = [skinId, leave, rejoice = whileOpen([this] { celebrate(); })](bool isWatched) {
        GameEntity* skin = SkinService::find(skinId);
        if (!isWatched || !skin) return leave();
        SkinService::grant(*skin, SkinSelectionMethod::Manual);
        rejoice();
    };
    GameAdService::ShowRewardedVideo({"rewarded_popup_skin", "rewarded_popup_skin_" + skinId, ""}, answer,
                                     leave);
}

void BaseRewardedPopupSkinUiView::celebrate() {
    pulse_.kill();
    for (const Ref<UiGroup>& group : {ButtonCanvasGroup, BackButtonGroup, Explanation}) {
        group->alpha(0);
        group->interactable(false);
    }
    Tween::scale(ItemUnlockText, 1, 0.5f);
    Tween::spin(ItemUnlockText, {0, 0, 360}, 1).ease(Ease::OutBack);
    rejoice();
}

// --- too few coins ---

void SkinBuyNoMoneyPopup::open() { CreateGamePopup(game(), "SkinBuyNoMoneyPopup"); }

void SkinBuyNoMoneyPopup::AddListeners() {
    on(*CancelButton, [this] { Close(); });
    on(*ContinueButton, [this] {
        // The skin screen listens for this flag on the game context, which is how this popup
        // reaches a screen it has no reference to.
        game().isSkinScreenClosed(true);
        Close();
    });
}
