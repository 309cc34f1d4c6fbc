#pragma once

#include "engine/scene/Copier.h"
#include "engine/scene/Library.h"

#include "engine/base/Guid.h"

namespace tindlewick::commands {

ENUM(State, std::int32_t, None = 0, Planned = 1, Executing = 2, Executed = 4)

/// One change of the board on its way to the player's eyes: an answer of the match, played. Made from a template.
class ICommand : public SingleAsset {
public:
    const Guid& Instigator() const { return _instigator; }    ///< who causes it, or none
    const std::vector<Guid>& Involved() const {
        return _involved;
    }    ///< whom it touches: commands that share one take turns
    State state = State::None;

    Task<> Execute();    ///< plays it, unless the board doesn't fit

protected:
    virtual Task<> Implementation() = 0;
    virtual bool IsValid() = 0;

    Guid _instigator;
    std::vector<Guid> _involved;
};

/// A command for one kind of answer. The asset is the template; From makes a command of it.
template <class T> class Command : public ICommand {
public:
    Pin<ICommand> From(T metadata) const {
        auto copy = Copier::copyAsset(*this);
        auto& command = static_cast<Command&>(*copy);
        command._metadata = std::move(metadata);
        command.Init();
        return Pin<ICommand>(&command);
    }
    const T& Metadata() const { return _metadata; }

protected:
    virtual void Init() = 0;    ///< tells _instigator and _involved from the metadata

private:
    T _metadata{};
};

}
