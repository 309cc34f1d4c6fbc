#include "engine/base/Object.h"

#include "engine/base/ObjectInfo.h"

#include <mutex>
#include <new>
#include <string>

namespace tindlewick {

constinit std::uint32_t Slots::_first[chunkSize] = {1};
constinit std::uint32_t* Slots::_chunks[chunkCount] = {Slots::_first};

namespace {
// Free slots of this thread, as a stack that lives in a plain array: no destructor may run before the last object's.
struct FreeSlots {
    std::uint32_t* slots;
    std::uint32_t count, capacity;
};
thread_local constinit FreeSlots freeSlots{};
thread_local constinit int objectCount = 0;

void pushFree(std::uint32_t slot) {
    if (freeSlots.count == freeSlots.capacity) {
        auto capacity = freeSlots.capacity ? freeSlots.capacity * 2 : 1024;
        auto* grown = new std::uint32_t[capacity];
        std::copy_n(freeSlots.slots, freeSlots.count, grown);
        delete[] freeSlots.slots;
        freeSlots.slots = grown;
        freeSlots.capacity = capacity;
    }
    freeSlots.slots[freeSlots.count++] = slot;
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
    if (freeSlots.count == 0) refill();
    return freeSlots.slots[--freeSlots.count];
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
