#include "engine/base/Object.h"

#include "engine/base/ObjectInfo.h"

#include <atomic>
#include <mutex>
#include <new>
#include <string>

namespace tindlewick {

constinit std::uint32_t Slots::_first[chunkSize] = {1};
constinit std::uint32_t* Slots::_chunks[chunkCount] = {Slots::_first};

namespace {
// Free slots of a thread, as a stack that outlives it: no destructor may run before the last object's.
struct FreeSlots {
    std::uint32_t* slots = nullptr;
    std::uint32_t count = 0, capacity = 0;
    FreeSlots* next = nullptr;
};
constinit std::atomic<FreeSlots*> allFreeSlots = nullptr;
thread_local constinit FreeSlots* freeSlots = nullptr;
thread_local constinit int objectCount = 0;

void pushFree(std::uint32_t slot) {
    if (!freeSlots) {
        freeSlots = new FreeSlots{.next = allFreeSlots};
        while (!allFreeSlots.compare_exchange_weak(freeSlots->next, freeSlots)) {}
    }
    auto& free = *freeSlots;
    if (free.count == free.capacity) {
        free.capacity = free.capacity ? free.capacity * 2 : 1024;
        auto* grown = new std::uint32_t[free.capacity];
        std::copy_n(free.slots, free.count, grown);
        delete[] free.slots;
        free.slots = grown;
    }
    free.slots[free.count++] = slot;
}
}

void Slots::refill() {
    static std::mutex mutex;
    static std::uint32_t next = 1;
    constexpr std::uint32_t batch = 256;
    std::lock_guard lock(mutex);
    for (std::uint32_t i = 0; i < batch; ++i, ++next) {
        auto chunk = next >> chunkBits;
        if (chunk == chunkCount) throw std::bad_alloc();
        if (!_chunks[chunk]) _chunks[chunk] = new std::uint32_t[chunkSize]{};
        _chunks[chunk][next & (chunkSize - 1)] = 1;
    }
    for (std::uint32_t i = 1; i <= batch; ++i) pushFree(next - i);
}

std::uint32_t Slots::take() {
    if (!freeSlots || freeSlots->count == 0) refill();
    return freeSlots->slots[--freeSlots->count];
}

void Slots::give(std::uint32_t slot) {
    if (++generation(slot) == 0) return;    // used up after four thousand million objects
    pushFree(slot);
}

Object::Object() : _slot(Slots::take()), _generation(Slots::generation(_slot)) { ++objectCount; }

Object::~Object() {
    retire();
    --objectCount;
}

int Object::count() { return objectCount; }

void Object::retire() {
    if (std::exchange(_retired, true)) return;
    Slots::give(_slot);
}

const ObjectInfo& Object::info() const {
    if (!_info) _info = &infoOf(typeid(*this));
    return *_info;
}

void missingReference(const char* type) {
    std::string_view text = type;
    auto from = text.find("[T = ");
    if (from != text.npos) text = text.substr(from + 5, text.size() - from - 6);
    throw MissingReference("missing reference: there is no " + std::string(text) + " any more");
}

}
