// The two things that a season sells: all of its rewards at once, and a time in which tokens count more.
#pragma once

#include "monetization/iap_service.h"

class BattlePassEntity;
struct BattlePassThemeConfiguration;

// The store may deliver before there is a pass. Such a purchase is noted and given when the passes are there.
class BattlePassIapProduct : public ScriptableIapItem {
public:
    void Grant() final;
    bool IsItemGranted() const final { return false; }
    static void grantLatePurchases();

    FIELDS(ScriptableIapItem)

protected:
    virtual bool isSoldBy(const BattlePassThemeConfiguration& theme) const = 0;
    virtual void giveTo(BattlePassEntity& pass) const = 0;

private:
    void give() const;
};

class BattlePassGetAllRewardsIapProduct final : public BattlePassIapProduct {
public:
    FIELDS(BattlePassIapProduct)

protected:
    bool isSoldBy(const BattlePassThemeConfiguration& theme) const override;
    void giveTo(BattlePassEntity& pass) const override;
};

class BattlePassTokensBoosterIapProduct final : public BattlePassIapProduct {
public:
    FIELDS(BattlePassIapProduct)

protected:
    bool isSoldBy(const BattlePassThemeConfiguration& theme) const override;
    void giveTo(BattlePassEntity& pass) const override;
};
