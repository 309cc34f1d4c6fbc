#pragma once

#include "engine/graphics/Renderer.h"
#include "protocol/NftType.h"

namespace tindlewick::tools {

/// All that somebody wears, as one mesh that moves with his joints. A helmet helps him unseen: by his own hat one knows
/// him everywhere, as on his card. What everybody wears is part of the figure itself.
class Armor : public Component {
public:
    void Wear(items::NftType type);    ///< in place of what he wore there
    bool Wears(items::NftType type) const { return std::ranges::find(_worn, type) != _worn.end(); }

private:
    void Created() override;
    void Dress();

    std::vector<items::NftType> _worn;
    FIELDS(_worn)
};

}
