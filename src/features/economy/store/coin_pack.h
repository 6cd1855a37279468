// Coins for money, as often as the player likes.
#pragma once

#include "monetization/iap_service.h"

class StoreScIapProduct final : public ScriptableIapItem {
public:
    std::int32_t SoftCurrencyAmount = 0;

    void Grant() override;
    std::string GrantMessage() const override { return {}; }
    bool IsItemGranted() const override { return false; }

    FIELDS(ScriptableIapItem, SoftCurrencyAmount)
};
