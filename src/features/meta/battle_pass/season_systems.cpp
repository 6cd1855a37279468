// A season's course: it starts once for each player, runs down, gives a last chance and is over for good.

#include "components/game.h"
#include "features/meta/battle_pass/battle_pass_reports.h"
#include "features/meta/battle_pass/battle_pass_saves.h"
#include "features/meta/battle_pass/battle_pass_service.h"
#include "features/meta/battle_pass/battle_pass_systems.h"
#include "features/shared/levels/level_service.h"
#include "framework/services/notification_service.h"
#include "framework/text/localization.h"
#include "ui/modal/modal_service.h"

TryStartBattlePassOnCompletedLevelsSystem::TryStartBattlePassOnCompletedLevelsSystem()
    : UnfilteredReactiveSystem(game(), {GameMatcher::CompletedLevels().Added()}) {}

void TryStartBattlePassOnCompletedLevelsSystem::Trigger() {
    for (BattlePassEntity& pass : BattlePassService::GetAllBattlePasses()) {
        if (configOf(pass).StartOnCompletedLevels) pass.isTryStartBattlePass(true);
    }
}

BattlePassTryStartSystem::BattlePassTryStartSystem(BattlePassStartCondition mayStart)
    : ReactiveSystem(battlePass(), {BattlePassMatcher::TryStartBattlePass().Added()}),
      mayStart_(std::move(mayStart)) {}

void BattlePassTryStartSystem::Execute(Entities passes) {
    for (BattlePassEntity& pass : passes) {
        if (pass.isBattlePass() && mayStart_(pass)) TryStartBattlePass(pass);
    }
}

// Passes that share an epoch run in the same cycles; who starts late gets the rest of the present one.
static DateTime GetStartDate(const BattlePassEntity& pass, DateTime now, TimeSpan duration) {
    if (!pass.hasBattlePassUniversalTimerEpoch()) return now;
    const TimeSpan since = now - pass.battlePassUniversalTimerEpoch().Value;
    if (since.ticks >= 0) return now - TimeSpan{since.ticks % duration.ticks};
    logError("BattlePass", "BattlePass: UniversalTimerEpoch cannot be in the future");
    return now;
}

void BattlePassTryStartSystem::TryStartBattlePass(BattlePassEntity& pass) {
    const IBattlePassConfig& config = configOf(pass);
    const DateTime now = Clock::utcNow();
    if (!config.BattlePassEnabled || pass.hasBattlePassPlayerEndDate() || !config.mayStartAt(now)) return;
    if (config.DurationSeconds != config.seasonSeconds())
        logWarning("BattlePass", format("A season can't last {0} seconds", config.DurationSeconds));

    const TimeSpan duration = TimeSpan::ofSeconds(config.seasonSeconds());
    const DateTime start = GetStartDate(pass, now, duration);
    const auto startSecond = std::int64_t(start.unixSeconds());
    pass.ReplaceBattlePassPlayerStartDate(startSecond);
    pass.ReplaceBattlePassPlayerEndDate(startSecond + config.seasonSeconds());
    pass.ReplaceBattlePassCountdown((start + duration - now).totalSeconds());
    pass.isBattlePassActive(true);
    pass.isBattlePassFirstActivation(true);
    trackBattlePassStart(pass);
    TrackRewardStageOnNewLevelUnlock(pass, 0, false);
}

// --- the countdown ---

// A season that runs keeps the length with which it began, whatever the settings say by now.
static double lengthOf(const BattlePassEntity& pass) {
    if (!pass.hasBattlePassPlayerEndDate()) return configOf(pass).seasonSeconds();
    return double(pass.battlePassPlayerEndDate().Value - pass.battlePassPlayerStartDate().Value);
}

// By its dates, so a restart finds the same rest of it.
static double endOf(const BattlePassEntity& pass) {
    return double(BattlePassSaves::countedStart(pass)) + lengthOf(pass);
}

static double secondsUntilEnd(const BattlePassEntity& pass) {
    if (!pass.hasBattlePassPlayerEndDate()) return lengthOf(pass);
    return endOf(pass) - Clock::utcNow().unixSeconds();
}

static bool hasClaimedAll(const BattlePassEntity& pass) {
    return BattlePassService::AreAllRewardsCollected(pass) &&
           !BattlePassService::HasAnyAvailableRewards(idOf(pass));
}

static double secondsOfLastChance(const BattlePassEntity& pass) {
    if (hasClaimedAll(pass)) return 0;
    const double begin = std::max(endOf(pass), double(BattlePassSaves::lateReturn(pass)));
    return configOf(pass).LastChanceDurationSeconds - (Clock::utcNow().unixSeconds() - begin);
}

// The player was away until the last chance had ended or was about to, and has earned what he couldn't claim.
// So it begins as he comes back. After its own end that happens once.
static bool isLateForRewards(const BattlePassEntity& pass) {
    constexpr double TooShort = 600;  // seconds, to claim them in
    const double ownEnd = endOf(pass) + configOf(pass).LastChanceDurationSeconds;
    const bool wasAway = !pass.isBattlePassLastChance();
    const bool wasLateBefore = double(BattlePassSaves::lateReturn(pass)) >= ownEnd;
    return wasAway && !wasLateBefore && secondsOfLastChance(pass) < TooShort &&
           BattlePassService::HasAnyAvailableRewards(idOf(pass)) &&
           (pass.isBattlePassActive() || pass.wasBattlePassActiveLastSession());
}

static bool TryGivingLastChance(BattlePassEntity& pass) {
    if (!configOf(pass).LastChanceEnabled || secondsUntilEnd(pass) > 0) return false;
    if (isLateForRewards(pass))
        BattlePassSaves::lateReturn(pass, std::int64_t(Clock::utcNow().unixSeconds()));
    else if (pass.isBattlePassLastChance())
        return false;
    const double left = secondsOfLastChance(pass);
    if (left <= 0) return false;
    pass.ReplaceBattlePassCountdown(left);
    pass.isBattlePassLastChance(true);
    return true;
}

// A date that lies ahead was stored by a wrong clock, and would bring the season back when it comes. Whoever
// reads one gets what counts instead, so each is stored as it is read.
static void settleDates(BattlePassEntity& pass) {
    const std::int64_t start = BattlePassSaves::countedStart(pass), length = std::int64_t(lengthOf(pass));
    pass.ReplaceBattlePassPlayerStartDate(start);
    pass.ReplaceBattlePassPlayerEndDate(start + length);
    BattlePassSaves::lateReturn(pass, BattlePassSaves::lateReturn(pass));
}

static void endSeason(BattlePassEntity& pass) {
    if (pass.hasBattlePassCountdown()) pass.RemoveBattlePassCountdown();
    pass.isBattlePassActive(false);
    pass.wasBattlePassActiveLastSession(false);
    if (pass.hasBattlePassPlayerEndDate()) {
        settleDates(pass);
        trackBattlePassEnd(pass);
    }
    BattlePassSaves::store(pass);
}

// The player is here, and needs no reminder to come soon.
static void cancelRemindersToComeSoon(const BattlePassEntity& pass) {
    const double hoursGone = (lengthOf(pass) - secondsLeftOf(pass)) / 3600;
    for (const BattlePassNotifications& reminder : themeOf(pass).NotificationsList) {
        const float limit = reminder.CancelIfPlayerOpensAppInHours;
        if (limit > 0 && limit < hoursGone) NotificationService::Instance().CancelNotification(reminder.ID);
    }
}

void BattlePassCountdownSystem::Initialize() {
    lastStep_ = Clock::utcNow();
    for (BattlePassEntity& pass : BattlePassService::GetAllBattlePasses()) {
        if (!pass.hasBattlePassPlayerEndDate()) continue;
        pass.isBattlePassLastChance(false);
        const double left = secondsUntilEnd(pass);
        if (left > 0) {
            pass.ReplaceBattlePassCountdown(left);
            BattlePassSaves::lateReturn(pass, 0);  // nobody is late yet, whatever a wrong clock said
        }
        if (left > 0 || TryGivingLastChance(pass)) {
            pass.isBattlePassActive(true);
            cancelRemindersToComeSoon(pass);
        } else if (pass.isBattlePassActive() || pass.wasBattlePassActiveLastSession()) {
            endSeason(pass);
        }
    }
}

// The countdown and the dates drift apart by a hair, which must not cost the last chance.
static bool isAboutToEnd(const BattlePassEntity& pass) {
    const double left = secondsUntilEnd(pass);
    return !pass.isBattlePassLastChance() && left >= 0 && left < 1;
}

// A step takes the time since the last one. Where the player was away meanwhile or the clock was set, the
// dates decide anew, also about a season that a wrong clock has ended. A video or a slow frame is no absence,
// unless it leaves hardly any time.
void BattlePassCountdownSystem::Execute() {
    constexpr double LongestStep = 2, Minute = 60;  // seconds
    const DateTime now = Clock::utcNow();
    const double passed = (now - std::exchange(lastStep_, now)).totalSeconds();
    if (std::abs(passed) > Minute) return Initialize();

    for (BattlePassEntity& pass : BattlePassService::GetAllBattlePasses()) {
        if (!pass.hasBattlePassCountdown()) continue;
        const double left = secondsLeftOf(pass) - passed;
        if (passed > LongestStep && left < Minute) return Initialize();
        if (left > 0 && !(pass.isBattlePassLastChance() && hasClaimedAll(pass)))
            pass.ReplaceBattlePassCountdown(left);
        else if (!isAboutToEnd(pass) && !TryGivingLastChance(pass))
            endSeason(pass);
    }
}

BattlePassSetIsActiveSystem::BattlePassSetIsActiveSystem()
    : ReactiveSystem(battlePass(), {BattlePassMatcher::BattlePassPlayerHasTimeRemaining().Added(),
                                    BattlePassMatcher::BattlePassPlayerRcEnabled().Added(),
                                    BattlePassMatcher::BattlePassMinLevelCompleted().Added()}) {}

void BattlePassSetIsActiveSystem::Execute(Entities passes) {
    for (BattlePassEntity& pass : passes) {
        pass.isBattlePassActive(pass.isBattlePassPlayerHasTimeRemaining() &&
                                pass.isBattlePassPlayerRcEnabled() && pass.isBattlePassMinLevelCompleted());
    }
}

// --- reminders ---

static TimeSpan delayOf(const BattlePassNotifications& reminder, const IBattlePassConfig& config) {
    const TimeSpan hours = TimeSpan::ofHours(reminder.DeliveryTimeInHours);
    if (!reminder.TimeIsCalculatedBySubtractingToTheEndDate) return hours;
    const double lastChance = reminder.IsRelatedToTheLastChance ? config.LastChanceDurationSeconds : 0;
    return TimeSpan::ofSeconds(config.seasonSeconds() + lastChance) - hours;
}

// The season's length is a remote setting, so a reminder that counts from the start may lie behind its end.
static bool isMeaningful(const BattlePassNotifications& reminder, const IBattlePassConfig& config) {
    if (reminder.IsRelatedToTheLastChance) return config.LastChanceEnabled;
    return delayOf(reminder, config).totalSeconds() <= config.seasonSeconds();
}

static void CreateInitialNotifications(const BattlePassEntity& pass) {
    for (const BattlePassNotifications& reminder : themeOf(pass).NotificationsList) {
        if (!isMeaningful(reminder, configOf(pass))) continue;
        NotificationService::Instance().ScheduleNotification(
            {.Id = reminder.ID,
             .Title = Localization::find(reminder.TitleKey),
             .Body = Localization::find(reminder.BodyKey),
             .TrackingId = idOf(pass) + "_" + reminder.TrackingID,
             .DeliveryTime = Clock::now() + delayOf(reminder, configOf(pass))});
    }
}

void BattlePassNotificationsSystem::Execute(Entities passes) {
    for (const BattlePassEntity& pass : passes) {
        if (pass.isBattlePassFirstActivation() && configOf(pass).NotificationsEnabled && !hasClaimedAll(pass))
            CreateInitialNotifications(pass);
    }
}

void BattlePassNotificationsCancelOnIAPBuySystem::Execute(Entities passes) {
    for (const BattlePassEntity& pass : passes) {
        for (const BattlePassNotifications& reminder : themeOf(pass).NotificationsList) {
            if (reminder.CancelIfPlayerPurchasesInApp)
                NotificationService::Instance().CancelNotification(reminder.ID);
        }
    }
}

// --- the introduction ---

void BattlePassSetIntroPopupShowLevelSystem::Execute(Entities passes) {
    for (BattlePassEntity& pass : passes) {
        if (!pass.hasBattlePassConfig() || pass.isBattlePassScreenSeen()) continue;
        const IBattlePassConfig& config = configOf(pass);
        const std::int32_t due =
            LevelService::CompletedLevels() + 1 + config.BattlePassIntroPopupShowLevelOffset;
        pass.ReplaceBattlePassIntroPopupShowLevel(std::max(config.BattlePassStartLevel, due));
    }
}

BattlePassIntroPopupShowOnLevelStart::BattlePassIntroPopupShowOnLevelStart()
    : UnfilteredReactiveSystem(game(), {GameMatcher::StartLevel().Added()}) {}

void BattlePassIntroPopupShowOnLevelStart::Trigger() {
    if (ModalService::Instance().HasAnyModalUi() || game().isFirstPopUpShown()) return;
    for (BattlePassEntity* pass : BattlePassService::GetAllActiveBattlePasses()) {
        if (!pass->hasBattlePassIntroPopupShowLevel() || pass->isBattlePassScreenSeen()) continue;
        if (LevelService::CompletedLevels() + 1 < pass->battlePassIntroPopupShowLevel().Value) continue;
        pass->RemoveBattlePassIntroPopupShowLevel();
        if (!themeOf(*pass).ShowIntroPopupOnFirstActive) continue;
        game().isFirstPopUpShown(true);
        BattlePassService::ShowIntroPopup(*pass);
    }
}
