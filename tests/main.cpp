#include <filesystem>
#include <gtest/gtest.h>

int main(int count, char** arguments) {
    std::filesystem::current_path(SOURCE_FOLDER);    // tests name files as they stand in the tree
    testing::InitGoogleTest(&count, arguments);
    return RUN_ALL_TESTS();
}

#if __has_feature(address_sanitizer)
// What a graphics driver keeps for itself would count as leaked once its library is gone.
extern "C" int dlclose(void*) { return 0; }
#endif
