#pragma once

#include "server/World.h"

// Changes that take a moment, as the client knows them: accepted at once, told as running, carried out a second later,
// and found finished by the next question. They go on after a restart.
namespace tindlewick::server {

std::string startTransaction(World& world, const std::string& userId, wire::NakamaTransactionType type,
                             PendingEffect effect);
void finishTransactions(World& world, const std::string& userId);    ///< those that are due

}
