// What the player owns of each currency, and what was spent of it so far. Every change is stored at once.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "framework/helpers/guarded_event.h"
#include "framework/helpers/singleton.h"

class Wallet : public Singleton<Wallet> {
public:
    // After every change, and for each currency when the wallet is loaded. A handler that fails doesn't
    // come between a payment and its goods.
    GuardedEvent<const std::string&, std::int32_t> OnBalanceChanged{"Wallet"};

    void LoadWallet(const std::vector<std::string>& currencyIds);
    std::int32_t GetBalance(std::string_view id) const;
    // False when there isn't enough; nothing changes then.
    bool TryTakeCurrency(std::string_view id, std::int32_t quantity);
    void AddCurrency(std::string_view id, std::int32_t quantity);

private:
    friend class Singleton<Wallet>;
    struct Account {
        std::int32_t balance = 0, spent = 0;
    };
    Wallet() = default;
    Account account(std::string_view id) const;
    void store(const std::string& id, std::int64_t balance, std::int64_t spent);

    std::map<std::string, Account, std::less<>> accounts_;
};
