#include "features/economy/store/coin_pack.h"

#include "ecs/contexts.h"
#include "engine/render/camera.h"
#include "features/economy/coins/currency.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/saving/wallet.h"

// From the middle of the board, where there is one already.
static void letCoinsFly(std::int32_t amount) {
    if (!game().hasCamera() || !game().camera().Value) return;
    game().CreateEntity().AddStartFlyingParticles(
        {"Currency"}, game().camera().Value->worldToScreen({}).xy(),
        CurrencyService::GetParticlesCountForReward(amount, &Configs::Coilvane->ShopParticlesCurve));
}

// A collect request would wait for the next pass of the rules, but the purchase counts as delivered as soon
// as this returns: the coins must be in the purse by then, to be saved with it.
void StoreScIapProduct::Grant() {
    reportCurrencyReceived("store_iap", "", SoftCurrencyAmount);
    letCoinsFly(SoftCurrencyAmount);
    Wallet::Instance().AddCurrency(CurrencyService::GoldCurrencyId, SoftCurrencyAmount);
}
