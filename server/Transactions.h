#pragma once

#include "server/World.h"

// Changes that take a moment, as the client knows them: accepted at once, told as running, carried out a second later,
// and found finished by the next question. They go on after a restart. What is paid goes at once, and comes back if the
// transaction fails; what is taken goes as the rest comes, and can't be used meanwhile.
namespace tindlewick::server {

/// Refuses what can't be paid or taken.
std::string startTransaction(World& world, const std::string& userId, wire::NakamaTransactionType type,
                             PendingEffect effect);
/// For something that others have done: it is over as it is heard of.
void tellDone(World& world, const std::string& userId, wire::NakamaTransactionType type,
              wire::NotificationType notification);
void carryOut(World& world, const std::string& userId, const PendingEffect& effect);    ///< what needs no transaction
void finishTransactions(World& world, const std::string& userId);                       ///< those that are due

}
