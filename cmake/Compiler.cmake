set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

if(NOT CMAKE_CXX_COMPILER_ID STREQUAL "Clang" OR CMAKE_CXX_COMPILER_VERSION VERSION_LESS 19)
    message(FATAL_ERROR "clang 19 is needed: g++ 12 destroys the temporaries of a co_await twice")
endif()

# Game values are single precision in the order written, on every device.
add_compile_options(-ffp-contract=off -Wall -Wextra -Wno-invalid-offsetof -Wno-missing-field-initializers
    -Wno-missing-designated-field-initializers -Wno-gnu-zero-variadic-macro-arguments
    -Werror=return-type -Werror=unused-result -Werror=uninitialized -Werror=dangling -Werror=unused-value)
# The system's own library uses what it has deprecated, in every stable sort.
add_compile_options(-Wno-deprecated-declarations)
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}=.)
add_link_options(-fuse-ld=lld)

# Debug is for working and testing: the engine optimised, the game quick to build. Release is what people play.
set(CMAKE_CXX_FLAGS_DEBUG "-g1")
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g1")

set(SANITIZE "" CACHE STRING "address (with undefined behaviour) or thread")
if(SANITIZE STREQUAL "address")
    add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-sanitize=vptr,function -fno-omit-frame-pointer)
    add_link_options(-fsanitize=address,undefined)
elseif(SANITIZE STREQUAL "thread")
    add_compile_options(-fsanitize=thread)
    add_link_options(-fsanitize=thread)
endif()

# All clones and work trees share one cache, precompiled headers included.
find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
        CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_MAXSIZE=20G ${CCACHE})
endif()
set(CMAKE_PCH_INSTANTIATE_TEMPLATES ON)
