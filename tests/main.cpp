#include <filesystem>
#include <gtest/gtest.h>

int main(int count, char** arguments) {
    std::filesystem::current_path(SOURCE_FOLDER);    // tests name files as they stand in the tree
    testing::InitGoogleTest(&count, arguments);
    return RUN_ALL_TESTS();
}

#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
// A graphics driver stays loaded: what it keeps would count as leaked, and its own threads, which nobody can watch,
// would be strangers.
extern "C" int dlclose(void*) { return 0; }
#endif
#if __has_feature(thread_sanitizer)
extern "C" const char* __tsan_default_suppressions() {
    return "called_from_lib:swrast_dri.so\ncalled_from_lib:libEGL_mesa.so.0\n";
}
#endif
