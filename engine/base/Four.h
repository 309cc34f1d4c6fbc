#pragma once

#include <glm/glm.hpp>

namespace tindlewick {

/// Four numbers in one step of the processor, for the innermost loops: compilers take vectors apart there, to save a
/// multiplication by one.
typedef float Four __attribute__((vector_size(16), aligned(4), may_alias));

inline Four& four(glm::vec4& numbers) { return *reinterpret_cast<Four*>(&numbers); }
inline const Four& four(const glm::vec4& numbers) { return *reinterpret_cast<const Four*>(&numbers); }

}
