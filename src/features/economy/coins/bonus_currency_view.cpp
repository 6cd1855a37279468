/*
 * Pays a won level's coins either multiplied or plain, not both. Setup notes them in owed_, and
 * ShowAnimation brings up the video offer on the levels that have one. The video's reward pays the
 * multiple and clears owed_; if something is still owed when the panel is disabled, the plain
 * amount is paid. Setup must therefore come before the other steps.
 */
#include "features/economy/coins/bonus_currency_view.h"

#include "features/economy/coins/currency.h"
#include "features/economy/coins/level_currency.h"
#include "features/shared/levels/level_service.h"
#include "framework/helpers/sequences.h"
#include "framework/text/localization.h"
#include "ui/screens/game_ads.h"

static void report(std::int32_t coins) {
    reportCurrencyReceived("level_end", "bonus", coins, format("lvl_{0}", LevelService::CurrentLevel()));
}

std::int32_t BonusCurrencyView::bonus() const { return owed_ * Configs::LevelCurrency->CurrencyMultiplier; }

void BonusCurrencyView::Setup() {
    const PrefabLevelCurrencyConfig& config = *Configs::LevelCurrency;
    const bool isWon = !game().isLevelFailed();
    owed_ = isWon ? levelEndCurrency() : 0;
    hasOffer_ = isWon &&
                IsInIntervalSequence(LevelService::CompletedLevels(), config.CurrencyMultiplierLevelStart - 1,
                                     config.CurrencyMultiplierLevelInterval);
    Room->ignored(!isWon);
    Prize->active(isWon);
    Offer->object().active(false);
    BonusButton->object().active(true);
    BonusCurrency->text(format("+{0}", owed_));
    MultiplierLabel->text(Localization::CurrencyMultiplier(toText(config.CurrencyMultiplier)));
    BonusCurrencyWithRewarded->text(toText(bonus()));
}

void BonusCurrencyView::ShowAnimation() {
    if (!hasOffer_) return;
    Offer->object().active(true);
    Tween::fade(Offer, 1, 0.2f).from(0);
    Tween::punchScale(Offer, {0.1f, 0.1f, 0}, 0.5f, 7);
}

void BonusCurrencyView::OnBonus(UiButtonBase& button) {
    const auto pay = [self = Ref<BonusCurrencyView>(this)] {
        // The video may outlast the panel. If that is gone, or has already paid the plain coins,
        // nothing more is due.
        if (!self || self->owed_ == 0) return;
        CollectCurrencyAt(self->bonus(), self->BonusButton->object().position().xy());
        report(self->bonus());
        // Cleared only after the report, since bonus() is worked out from it: 20 owed at a
        // multiplier of 3 are 60. From here on whenDisabled has nothing left to pay.
        self->owed_ = 0;
        self->BonusButton->object().active(false);
    };
    if (owed_ > 0) ShowRewardedVideo(button, {"level", "bonus_currency_level_complete", ""}, pay);
}

void BonusCurrencyView::whenEnabled() { pulse_ = Tween::scale(MultiplierLabel, 1.1f, 0.5f).yoyo(); }

void BonusCurrencyView::whenDisabled() {
    pulse_.kill();
    MultiplierLabel->object().localScale(One);
    if (owed_ == 0) return;
    CollectCurrency(owed_);
    report(std::exchange(owed_, 0));
}
