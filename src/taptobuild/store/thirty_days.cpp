/*
 * Moves the pack and its days from status to status and pays for claimed days. The mode's offer
 * component holds the current state: a claim, a restore or a new day takes a copy with
 * currentPack(), edits it and hands it to setPack(), which stores and publishes it. At start the
 * state comes from storage or from the player's level; later a level unlocks the pack and a
 * purchase activates it. Claims and restores arrive as request entities. The initialize system has
 * to run first, because currentPack() and isLocked() read the component without asking whether it
 * exists.
 */
#include "taptobuild/store/thirty_days.h"

#include "framework/helpers/sequences.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/store/level_offer.h"
#include "taptobuild/store/store_config.h"
#include "taptobuild/store/thirty_days_views.h"
#include "taptobuild/ui/announcements.h"
#include "ui/modal/modal_service.h"

namespace TapToBuild {

using Status = HardCurrencyPackOfferStatus;
using Day = HardCurrencyPackRewardStatus;

static constexpr const char* PackKey = "ThirtyDaysHardCurrencyPack.Status";

// The caller decides what becomes of seenAhead: followClock() passes its own field and so keeps a
// change, untilTomorrow() passes a copy.
static std::int64_t ticksSince(std::int64_t start, std::int64_t& seenAhead) {
    const std::int64_t now = Clock::utcNow().ticks();
    return now - countedFrom(start, seenAhead, now);
}

// Whole days are cut off by the integer division: 47 hours after the start give index 1, 48 hours
// give 2. A change of SeenAhead alone also returns true, so that CountThirtyDaysSystem stores it.
bool ThirtyDaysHardCurrencyPackDateData::followClock() {
    const std::pair before(TodaysIndex, SeenAhead);
    TodaysIndex = std::int32_t(ticksSince(StartDate, SeenAhead) / TimeSpan::Day);
    return before != std::pair(TodaysIndex, SeenAhead);
}

// The rest of the running 24 hours: 30 hours after the start, 6 of them belong to the second day,
// and 18 are left. It works on a copy of SeenAhead, since asking for the time must not alter the
// data.
TimeSpan ThirtyDaysHardCurrencyPackDateData::untilTomorrow() const {
    std::int64_t seenAhead = SeenAhead;
    return {TimeSpan::Day - ticksSince(StartDate, seenAhead) % TimeSpan::Day};
}

void ThirtyDaysPack::countDays() {
    DateData.followClock();
    const int today = DateData.TodaysIndex;
    for (int index = 0; index < int(Days.size()); ++index) {
        Day& day = Days[std::size_t(index)];
        if (day == Day::Claimed || day == Day::Restored) continue;
        // With five days and today at 2, days 0 and 1 are lost, 2 is active, 3 and 4 are locked.
        // Once today lies past the last index, no day is active and the unclaimed ones are lost.
        day = index < today ? Day::Lost : index == today ? Day::Active : Day::Locked;
    }
}

// A locked pack gets no days at all. The others get at least one, even if the settings say 0,
// because give() opens the first day without looking.
static ThirtyDaysPack newPack(Status status) {
    ThirtyDaysPack pack;
    pack.Value = status;
    pack.DateData.StartDate = Clock::utcNow().ticks();
    const int days = std::max(Configs::TapToBuildOffer->ThirtyDaysHardCurrencyPackTotalOfferDays, 1);
    if (status != Status::Locked) pack.Days.assign(std::size_t(days), Day::Locked);
    return pack;
}

static ThirtyDaysPack currentPack() {
    const auto& offer = mode().thirtyDaysHardCurrencyPackOffer();
    ThirtyDaysPack pack;
    pack.Value = offer.Value;
    pack.DateData = *offer.DateData;
    pack.Days = *offer.Days;
    return pack;
}

// Stored at once, and so together with what a day has paid.
static void setPack(ThirtyDaysPack pack) {
    storeRecord(PackKey, pack);
    // The component gets fresh copies of dates and days, so whoever still holds the former
    // pointers sees no change in them.
    mode().ReplaceThirtyDaysHardCurrencyPackOffer(
        pack.Value, std::make_shared<ThirtyDaysHardCurrencyPackDateData>(pack.DateData),
        std::make_shared<std::vector<Day>>(std::move(pack.Days)));
}

// None while it was locked: the level decides about that anew.
static std::optional<ThirtyDaysPack> storedPack() {
    std::optional<ThirtyDaysPack> pack = loadRecord<ThirtyDaysPack>(PackKey);
    if (!pack || pack->Value == Status::Locked) return {};
    // The number comes from storage and may lie outside the enum; Locked has been sorted out
    // above, so the range starts after it.
    const bool isKnown = pack->Value > Status::Locked && pack->Value <= Status::Completed;
    if (!isKnown || pack->DateData.StartDate < 0 || pack->Days.empty()) {
        logWarning("TapToBuild", "The stored thirty-day pack makes no sense");
        return {};
    }
    // Days that went by while the game was closed are marked here, before the pack is published
    // for the first time.
    if (pack->Value == Status::Active) pack->countDays();
    return pack;
}

// Starts from a new pack, whatever the state was, so the days run from this moment. newPack()
// leaves all days locked, hence the first is opened by hand. The state is set before the calendar
// opens, since that builds its days from it.
void ThirtyDaysHardCurrencyPackIapProduct::give() const {
    ThirtyDaysPack pack = newPack(Status::Active);
    pack.Days.front() = Day::Active;
    setPack(std::move(pack));
    ModalService::Instance().CloseModal<HardCurrencyPackOfferPopupView>();
    CreateGamePopup(ThirtyDaysCalendarPopup);
}

namespace {

struct InitializeThirtyDaysHardCurrencyPackOfferSystem final : IInitializeSystem {
    void Initialize() override {
        // Strictly above the level: a player who stands exactly on it without a stored pack stays
        // locked, and the level offer below, which asks for that level and a locked pack, can
        // still announce it.
        const bool isPast =
            playerLevel() > Configs::TapToBuildOffer->ThirtyDaysHardCurrencyPackOfferUnlockLevel;
        setPack(storedPack().value_or(newPack(isPast ? Status::Unlocked : Status::Locked)));
    }
};

struct CountThirtyDaysSystem final : NewDaySystem {
    void Trigger() override {
        const auto& offer = mode().thirtyDaysHardCurrencyPackOffer();
        ThirtyDaysHardCurrencyPackDateData dates = *offer.DateData;
        // The clock is tried on a copy, so a trigger within the same day neither stores nor
        // notifies.
        if (offer.Value != Status::Active || !dates.followClock()) return;
        ThirtyDaysPack pack = currentPack();
        pack.countDays();
        setPack(std::move(pack));
    }
};

// A day is paid only while it is open: the calendar claims today by itself, and the player may tap it as
// well.
struct ResolveThirtyDaysRequestsSystem final : ReactiveSystem<TapToBuildEntity> {
    ResolveThirtyDaysRequestsSystem()
        : ReactiveSystem(mode(),
                         {TapToBuildMatcher::RequestThirtyDaysHardCurrencyPackRewardClaim().Added(),
                          TapToBuildMatcher::RequestThirtyDaysHardCurrencyPackRewardRestore().Added()}) {}

    void Execute(Entities requests) override {
        for (TapToBuildEntity& request : requests) {
            if (request.hasRequestThirtyDaysHardCurrencyPackRewardClaim()) {
                const auto& wish = request.requestThirtyDaysHardCurrencyPackRewardClaim();
                claim(wish.Value, wish.RewardPosition);
            } else {
                restore(request.requestThirtyDaysHardCurrencyPackRewardRestore().Value);
            }
            // Refused requests are destroyed as well, so none is carried out later.
            request.isDestroyed(true);
        }
    }

private:
    // Pays for one open day. An index outside the pack, or a day that is locked, lost or already
    // claimed, leaves everything as it was.
    void claim(int index, Vector3 position) {
        ThirtyDaysPack pack = currentPack();
        Day* day = tryGetAtIndex(pack.Days, index);
        if (!day || (*day != Day::Active && *day != Day::Restored)) return;
        *day = Day::Claimed;
        // A lost day keeps the pack active: with 30 days, 29 claimed and one lost, it completes
        // only after that one is restored and claimed.
        if (std::ranges::count(pack.Days, Day::Claimed) == std::ssize(pack.Days))
            pack.Value = Status::Completed;
        // Set before paying: a second request for the same day, from a tap beside the automatic
        // claim, then finds it claimed and pays nothing.
        setPack(std::move(pack));
        const int amount = Configs::TapToBuildOffer->ThirtyDaysHardCurrencyPackRewardAmount;
        ReceiveCurrency(TapToBuildCurrencyType::HardCurrency, "monthly_pack", format("day_{0}", index + 1),
                        amount);
        AnimateHardCurrency(amount, position);
    }

    // Only reopens the day; the currency comes with a separate claim.
    void restore(int index) {
        ThirtyDaysPack pack = currentPack();
        Day* day = tryGetAtIndex(pack.Days, index);
        if (!day || *day != Day::Lost) return;
        *day = Day::Restored;
        setPack(std::move(pack));
    }
};

}  // namespace

static bool isLocked() { return mode().thirtyDaysHardCurrencyPackOffer().Value == Status::Locked; }

static void moveByDays(int days) {
    ThirtyDaysPack pack = currentPack();
    if (pack.Value != Status::Active) return;
    // The start moves against the day: one day forward sets it 24 hours back, and countDays() then
    // finds an index one higher.
    pack.DateData.StartDate -= days * TimeSpan::Day;
    pack.countDays();
    setPack(std::move(pack));
}

ThirtyDaysPackFeature::ThirtyDaysPackFeature() {
    Add<InitializeThirtyDaysHardCurrencyPackOfferSystem>();
    Add<LevelOfferSystem>("ThirtyDaysPack", [](int level) {
        if (level != Configs::TapToBuildOffer->ThirtyDaysHardCurrencyPackOfferUnlockLevel || !isLocked())
            return false;
        announcements().window([] {
            // Asked again, because the window may get its turn later than the level was reached,
            // and a pack unlocked or bought by then must not be reset.
            if (!isLocked()) return;
            setPack(newPack(Status::Unlocked));  // not earlier: this also shows the button
            // Without the shop service the popup is left out, but the pack is unlocked all the
            // same and can be reached by its button.
            if (OskelnIapService::IsInitialized()) CreateGamePopup(ThirtyDaysSalesPopup);
        });
        return true;
    });
    Add<CountThirtyDaysSystem>();
    Add<ResolveThirtyDaysRequestsSystem>();
    addCheat("Thirty days", "MoveToNextDay", [] { moveByDays(1); });
    addCheat("Thirty days", "MoveToPreviousDay", [] { moveByDays(-1); });
}

}  // namespace TapToBuild
