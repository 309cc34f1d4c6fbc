# Writes down which commit is built, for the title. It changes nothing as long as that stays the same.
execute_process(COMMAND git -C ${CMAKE_CURRENT_LIST_DIR} rev-parse --short=8 HEAD
    OUTPUT_VARIABLE commit OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
file(CONFIGURE OUTPUT commit.h CONTENT "inline constexpr char commit[] = \"${commit}\";\n")
