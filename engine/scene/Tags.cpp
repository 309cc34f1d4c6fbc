/*
 * Enters a started tag in its store and removes it when destroyed.
 */
#include "engine/scene/Tags.h"

namespace tindlewick {

DATA_ASSET(GenericTagStore, DataAsset)
COMPONENT(Tag, Component)

Task<> Tag::Start() {
    if (_store) _store->Register(*this);
    return {};
}
void Tag::Destroyed() {
    if (_store) _store->Unregister(*this);
}

}
