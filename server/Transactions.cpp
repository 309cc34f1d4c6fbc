#include "server/Transactions.h"

#include "engine/base/Guid.h"
#include "server/Rewards.h"

namespace tindlewick::server {
namespace {

struct OpenedItems {
    std::vector<wire::NakamaItem> items;
    FIELDS(items)
};

}

std::string startTransaction(World& world, const std::string& userId, wire::NakamaTransactionType type,
                             PendingEffect effect) {
    constexpr std::int64_t duration = 1000;
    constexpr std::size_t most = 50;
    auto& account = world.accounts.change(userId);
    auto id = Guid::random().text();
    wire::NakamaTransaction transaction{.transactionId = id,
                                        .type = type,
                                        .creationDate = world.seconds(),
                                        .status = wire::TransactionStatus::InProgress};
    transaction.steps.push_back({id.substr(0, 8), 0, "", wire::TransactionStatus::InProgress, world.seconds()});
    world.notify(userId, wire::NotificationCode::Notification, toJson(wire::Notification{effect.notification, id}),
                 true);
    world.notify(userId, wire::NotificationCode::TransactionUpdate, wire::TransactionUpdate{transaction});

    effect.transactionId = id;
    effect.due = world.milliseconds() + duration;
    account.effects.push_back(std::move(effect));
    account.transactions.push_back(std::move(transaction));
    if (account.transactions.size() > most) account.transactions.erase(account.transactions.begin());
    return id;
}

void finishTransactions(World& world, const std::string& userId) {
    auto& account = world.accounts.change(userId);
    auto due = [&](auto& effect) { return effect.due <= world.milliseconds(); };
    std::vector<PendingEffect> ready;
    std::ranges::copy_if(account.effects, std::back_inserter(ready), due);
    std::erase_if(account.effects, due);

    for (auto& effect : ready) {
        BigInteger zelt;
        BigInteger::parse(effect.zelt, zelt);
        if (!effect.items.empty()) addItems(world, userId, effect.items);
        if (!effect.dust.empty()) addDust(world, userId, effect.dust);
        if (zelt != BigInteger()) addZelt(world, userId, zelt);
        for (auto& chest : account.pendingChests)
            if (chest.transactionId == effect.transactionId) {
                chest.items = effect.items;
                chest.finished = true;
            }
        for (auto& transaction : account.transactions) {
            if (transaction.transactionId != effect.transactionId) continue;
            transaction.status = transaction.steps.back().status = wire::TransactionStatus::Finished;
            transaction.result = toJson(OpenedItems{effect.items});
            world.notify(userId, wire::NotificationCode::TransactionUpdate, wire::TransactionUpdate{transaction});
        }
    }
}

}
