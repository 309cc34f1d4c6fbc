#include "engine/base/Event.h"

namespace tindlewick {

void AuthoredEvent::raise(void* const* arguments) const {
    for (auto& binding : std::vector(bindings))
        if (auto* target = binding.target.object()) {
            void* constant = binding.constant.get();
            binding.operation->call(*target, constant ? &constant : arguments);
        }
}

std::vector<std::shared_ptr<EventHandler>>& EventHandlers::own() {
    if (list->count > 1) list = Counted(new List{list->all});
    return list->all;
}

void EventHandlers::push(std::shared_ptr<EventHandler> handler) {
    if (list->all.size() == list->all.capacity()) std::erase_if(own(), [](auto& other) { return !other->life; });
    own().push_back(std::move(handler));
}

void EventHandlers::remove(const EventHandler* handler) {
    auto& all = own();
    if (auto at = std::ranges::find(all, handler, &std::shared_ptr<EventHandler>::get); at != all.end()) all.erase(at);
}

// Only the living are compared: a new object may stand at a dead one's address.
void EventHandlers::remove(const void* object, const void* method, std::size_t size) {
    for (auto& handler : list->all)
        if (handler->life && handler->is(object, method, size)) return remove(handler.get());
}

}
