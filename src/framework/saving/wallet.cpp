/*
 * Holds a balance and a spent total for each currency in memory and mirrors both into UserData.
 * LoadWallet() has to come first, because the other public calls look up an account that it made
 * and throw for an id it wasn't given. A payment or a gain starts from a copy of the account, and
 * store() puts the result into the map, then into UserData, then tells the listeners.
 */
#include "framework/saving/wallet.h"

#include <stdexcept>

#include "engine/base/log.h"
#include "framework/helpers/numbers.h"
#include "framework/saving/user_data.h"

static std::string balanceKey(std::string_view id) { return "Game.Currency." + std::string(id); }
static std::string spentKey(std::string_view id) { return "Game.CurrencySpent." + std::string(id); }

void Wallet::LoadWallet(const std::vector<std::string>& currencyIds) {
    UserData& data = UserData::Instance();
    for (const std::string& id : currencyIds) {
        // A stored balance below zero is loaded as 0; the spent total is taken as it is.
        accounts_[id] = {std::max(data.GetInt(balanceKey(id)), 0), data.GetInt(spentKey(id))};
        OnBalanceChanged(id, accounts_[id].balance);
    }
}

Wallet::Account Wallet::account(std::string_view id) const {
    const auto found = accounts_.find(id);
    if (found == accounts_.end())
        throw std::out_of_range("Currency " + std::string(id) + " not found in wallet");
    return found->second;
}

std::int32_t Wallet::GetBalance(std::string_view id) const { return account(id).balance; }

bool Wallet::TryTakeCurrency(std::string_view id, std::int32_t quantity) {
    const Account from = account(id);
    if (from.balance < quantity) {
        logError("Wallet", "Not enough funds to retrieve from " + std::string(id));
        return false;
    }
    // The sums are made in 64 bits because 32 may not hold them: 2,147,483,000 spent and 1,000
    // more reach store() as 2,147,484,000, which is above the 32-bit limit of 2,147,483,647.
    store(std::string(id), std::int64_t(from.balance) - quantity, std::int64_t(from.spent) + quantity);
    return true;
}

void Wallet::AddCurrency(std::string_view id, std::int32_t quantity) {
    const Account to = account(id);
    store(std::string(id), std::int64_t(to.balance) + quantity, to.spent);
}

void Wallet::store(const std::string& id, std::int64_t balance, std::int64_t spent) {
    // The map changes before the event is raised, so a handler that calls GetBalance() gets the
    // new amount.
    const Account account = accounts_[id] = {saturated(balance), saturated(spent)};
    UserData::Instance().SetInt(balanceKey(id), account.balance);
    UserData::Instance().SetInt(spentKey(id), account.spent);
    OnBalanceChanged(id, account.balance);
}
