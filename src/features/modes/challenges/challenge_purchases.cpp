/*
 * Delivers bought challenges, keeps them across sessions and runs the offer that sells them. A
 * full list is kept as an owned flag, which is also raised on the board so that a reactive system
 * unlocks its challenges. A pack is added to a held count that is spent as soon as the challenges
 * exist. Loading restores the offer's start, then the free challenges, and then for each
 * difficulty the owned list and what is held. The view sells the product that fits the difficulty
 * shown.
 */
#include "features/modes/challenges/challenge_purchases.h"

#include "components/coilvane.h"
#include "ecs/reactive_system.h"
#include "engine/base/format.h"
#include "engine/base/preferences.h"
#include "engine/scene/delayed_call.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/helpers/numbers.h"
#include "framework/saving/user_data.h"
#include "framework/services/oskeln_service.h"
#include "framework/text/localization.h"
#include "framework/text/time_formatter.h"
#include "ui/controls/price_text.h"

namespace {

using enum ChallengeDifficulty;

// What is stored under this key is the offer's start timestamp, as text.
constexpr const char* OfferStartKey = "ChallengeIAP.PermanentlyUnlocked";

// Holds 1 for a list that is owned; any other number counts as not owned.
const char* ownedKey(ChallengeDifficulty difficulty) {
    return difficulty == Hard ? "ChallengeIAP.AllHardChallengesUnlocked"
                              : "ChallengeIAP.AllNormalChallengesUnlocked";
}

// Counts challenges that were paid for but not unlocked yet.
const char* heldKey(ChallengeDifficulty difficulty) {
    return difficulty == Hard ? "ChallengeIAP.HeldHardChallenges" : "ChallengeIAP.HeldNormalChallenges";
}

// Changes the flag on the board alone. Storing it is left to the callers and to
// ChallengeIAPUnlockAllSystem.
void own(ChallengeDifficulty difficulty, bool isOwned) {
    if (difficulty == Hard)
        board().areAllHardChallengesUnlocked(isOwned);
    else
        board().areAllNormalChallengesUnlocked(isOwned);
}

void giveWhatIsHeld(ChallengeDifficulty difficulty) {
    // The first row stands for the whole list: while it can't be found the challenges aren't
    // loaded, and the count is kept for a later call.
    if (!ChallengesService::find(0, difficulty)) return;
    ChallengesService::unlockNext(difficulty, Preferences::getInt(heldKey(difficulty)));
    // The count is removed once it is given, or the next load would unlock as many again.
    Preferences::remove(heldKey(difficulty));
}

void restoreOfferStart() {
    constexpr std::int64_t LastDate = 253'402'300'799;  // of the year 9999
    if (!UserData::Instance().HasKey(OfferStartKey)) return;
    // Text that isn't a number becomes -1 and is turned down like a negative time. The board then
    // has no start, so beginChallengeOffer can set a new one.
    const std::int64_t start = parseInteger(UserData::Instance().GetString(OfferStartKey)).value_or(-1);
    if (start < 0 || start > LastDate)
        return logWarning("Challenge", format("{0} holds no time", OfferStartKey));
    board().ReplaceChallengesIAPStartTimestamp(start);
}

// The free ones go first, so that nothing that was paid is spent on them. The store may have delivered before
// there was any to unlock, so the flag of a full list may be up already, and nobody would hear of it.
struct ChallengeIAPOnLoadSystem final : IInitializeSystem {
    void Initialize() override {
        restoreOfferStart();
        if (Configs::Coilvane->ChallengeIAPEnabled) unlockFreeOnes();
        for (const ChallengeDifficulty difficulty : ChallengesService::Difficulties) {
            const bool isOwned = Preferences::getInt(ownedKey(difficulty)) == 1;
            own(difficulty, isOwned);
            if (isOwned) ChallengesService::unlockAll(difficulty);
            giveWhatIsHeld(difficulty);
        }
    }

private:
    static void unlockFreeOnes() {
        for (GameEntity* challenge : ChallengesService::byRow(Normal)) {
            // Rows count from 0: with 3 free levels, rows 0, 1 and 2 are unlocked. Hard challenges
            // have no free ones.
            if (challenge->challengeLevel().Value < Configs::Coilvane->ChallengeIAPInitialUnlockedLevels)
                ChallengesService::unlock(*challenge);
        }
    }
};

struct ChallengeIAPUnlockAllSystem final : UnfilteredReactiveSystem<CoilvaneEntity> {
    ChallengeIAPUnlockAllSystem()
        : UnfilteredReactiveSystem(board(), {CoilvaneMatcher::AllNormalChallengesUnlocked().Added(),
                                             CoilvaneMatcher::AllHardChallengesUnlocked().Added()}) {}

    void Trigger() override {
        // Either flag wakes this system without telling which it was, so both difficulties are
        // gone through.
        for (const ChallengeDifficulty difficulty : ChallengesService::Difficulties) {
            const bool isOwned = ChallengesService::ownsAll(difficulty);
            UserData::Instance().SetInt(ownedKey(difficulty), isOwned ? 1 : 0);
            if (isOwned) ChallengesService::unlockAll(difficulty);
        }
    }
};

// The choice depends on the difficulty shown and on whether the config sells whole lists. Price
// and purchase both ask here, so the player is charged for the product whose price is on the
// button.
std::shared_ptr<ScriptableIapItem> GetTargetIap() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    if (ChallengesService::currentDifficulty() == Hard)
        return config.ChallengeIAPAll ? config.UnlockAllHardChallenges : config.Unlock10HardChallenges;
    return config.ChallengeIAPAll ? config.UnlockAllNormalChallenges : config.Unlock10NormalChallenges;
}

void BuyIAP(UiButtonBase&) {
    const auto store = OskelnService::Instance().Iap;
    // Without a store or a configured product a tap does nothing.
    if (store && GetTargetIap()) store->PurchaseProduct(GetTargetIap(), "challenges");
}

}  // namespace

void UnlockChallengesIapProduct::Grant() {
    if (UnlocksAll) {
        // Stored here too, because a flag that is already up on the board sends no event, and the
        // system that stores it would not run.
        UserData::Instance().SetInt(ownedKey(Difficulty), 1);
        own(Difficulty, true);
    } else {
        // A negative stored count is taken as 0. The sum is made in 64 bits and then limited, so a
        // count near the top of the 32-bit range can't wrap round to a negative one.
        const std::int64_t held = std::max(Preferences::getInt(heldKey(Difficulty)), 0);
        Preferences::setInt(heldKey(Difficulty),
                            saturated(held + Configs::Coilvane->ChallengeIAPUnlockLevelsAmount));
        // The pack is stored first and given from there, so one that arrives before the challenges
        // are loaded waits in the held count.
        giveWhatIsHeld(Difficulty);
    }
    // Makes the offer's view refresh its texts and price.
    game().isChallengeIAPBought(true);
}

bool UnlockChallengesIapProduct::IsItemGranted() const {
    // A pack never counts as granted, however often it was bought; only a full list does.
    return UnlocksAll && Preferences::getInt(ownedKey(Difficulty)) == 1;
}

ChallengeIAPFeature::ChallengeIAPFeature() {
    Add<ChallengeIAPOnLoadSystem>();
    Add<ChallengeIAPUnlockAllSystem>();
}

// --- the offer ---

void beginChallengeOffer() {
    // The first start stands. Later calls, and those after a start was restored on load, don't
    // lengthen the offer.
    if (board().hasChallengesIAPStartTimestamp()) return;
    board().ReplaceChallengesIAPStartTimestamp(GetNowTimestamp());
    UserData::Instance().SetString(OfferStartKey, toText(GetNowTimestamp()));
}

// It slides in over the map's tab, where the second half of a double tap would open the store's question.
void ChallengeIAPView::whenCreated() {
    constexpr float Arrival = 0.6f;  // seconds
    callLater(this, Arrival, [this] {
        ElementButton->AddClickListener(&BuyIAP);
        BuyButton->AddClickListener(&BuyIAP);
    }).realTime();
}

void ChallengeIAPView::whenEnabled() {
    listener_.create(game()).AddAnyCurrentChallengeDifficultyListener(*this);
    listener_->AddAnyChallengeIAPBoughtListener(*this);
    // Changes made while the view was disabled reached no listener, so the texts are brought up to
    // date at once.
    RefreshTexts();
}

void ChallengeIAPView::eachStep() {
    const std::optional<std::int64_t> seconds = ChallengesService::offerSecondsLeft();
    // An empty value is not greater than 0, so the timer is hidden both when no time is known and
    // when it has run out.
    Timer->object().active(seconds > 0);
    if (seconds) Timer->SetStaticText(TimeFormatter::FormatTimeDynamic2Elements(*seconds));
}

void ChallengeIAPView::RefreshTexts() {
    using L = Localization;
    const ChallengeDifficulty difficulty = ChallengesService::currentDifficulty();
    // Used only in the texts for packs; those for a whole list carry no number.
    const std::string count = toText(ChallengesService::GetDifficultyUnlockableLevels(difficulty));
    if (Configs::Coilvane->ChallengeIAPAll)
        UnlockText->SetStaticText(difficulty == Hard ? L::ChallengesUnlockAllHardLevels()
                                                     : L::ChallengesUnlockAllNormalLevels());
    else
        UnlockText->SetStaticText(difficulty == Hard ? L::ChallengesUnlockXHardLevels(count)
                                                     : L::ChallengesUnlockXNormalLevels(count));
    showPrice(*BuyButton->Label, GetTargetIap());
}
