#include "engine/widgets/Font.h"

#include <hb-ot.h>
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

namespace tindlewick {
namespace {

bool isMark(char32_t letter) { return letter >= 0x300 && u_getCombiningClass(UChar32(letter)) != 0; }

bool isUnwanted(UChar32 letter) {
    if (letter < 0) return true;    // broken
    if (letter == '\n') return false;
    if (letter < 0x20 || (letter >= 0x7f && letter < 0xa0)) return true;
    return (letter >= 0x200b && letter <= 0x200f) || (letter >= 0x2028 && letter <= 0x202e)
           || (letter >= 0x2060 && letter <= 0x206f) || letter == 0xfeff;
}

}

std::string cleanText(std::string text) {
    if (std::ranges::all_of(text, [](unsigned char c) { return (c >= 0x20 && c < 0x7f) || c == '\n'; })) return text;
    icu::UnicodeString kept;
    for (std::int32_t at = 0, length = std::int32_t(text.size()); at < length;) {
        UChar32 letter;
        U8_NEXT(text.data(), at, length, letter);
        if (letter == '\t') letter = ' ';
        if (!isUnwanted(letter)) kept.append(letter);
    }
    UErrorCode error = U_ZERO_ERROR;
    auto composed = icu::Normalizer2::getNFCInstance(error)->normalize(kept, error);
    text.clear();
    (U_SUCCESS(error) ? composed : kept).toUTF8String(text);
    return text;
}

Font::Font(std::vector<std::string> files) : _buffer(hb_buffer_create()) {
    FT_Init_FreeType(&_library);
    _files.reserve(files.size());
    for (auto& content : files) {
        auto& file = _files.emplace_back(File{std::move(content), nullptr, nullptr, 1});
        if (FT_New_Memory_Face(_library, reinterpret_cast<const FT_Byte*>(file.content.data()),
                               FT_Long(file.content.size()), 0, &file.face))
            throw std::runtime_error("a file of a font is damaged");
        auto* blob = hb_blob_create(file.content.data(), unsigned(file.content.size()), HB_MEMORY_MODE_READONLY,
                                    nullptr, nullptr);
        auto* face = hb_face_create(blob, 0);
        file.font = hb_font_create(face);
        file.em = float(hb_face_get_upem(face));

        auto* letters = hb_set_create();
        hb_face_collect_unicodes(face, letters);
        _fileOf.resize(std::max<std::size_t>(_fileOf.size(), hb_set_get_max(letters) + 1), nowhere);
        for (hb_codepoint_t letter = HB_SET_VALUE_INVALID; hb_set_next(letters, &letter);)
            if (_fileOf[letter] == nowhere) _fileOf[letter] = std::uint8_t(_files.size() - 1);

        hb_set_destroy(letters);
        hb_face_destroy(face);
        hb_blob_destroy(blob);
    }
}

Font::~Font() {
    for (const auto& file : _files) hb_font_destroy(file.font);
    hb_buffer_destroy(_buffer);
    FT_Done_FreeType(_library);
}

void Font::setLanguage(const std::string& tag) { _language = hb_language_from_string(tag.c_str(), -1); }

void Font::shape(std::string_view text, std::vector<Glyph>& into, float& pen) const {
    _letters.clear();
    for (std::int32_t at = 0, length = std::int32_t(text.size()); at < length;) {
        auto first = std::uint32_t(at);
        UChar32 letter;
        U8_NEXT(text.data(), at, length, letter);
        if (letter >= 0 && letter != '\n' && (!isMark(letter) || fileOf(letter) != nowhere))
            _letters.push_back({char32_t(letter), first});
    }
    for (std::size_t from = 0, to = 0; from < _letters.size(); from = to) {
        auto file = fileOf(_letters[from].letter);
        if (file == nowhere) file = 0;
        // A run goes on as long as its file knows the letters: the fewer the runs, the more is kerned.
        for (to = from + 1; to < _letters.size(); ++to) {
            auto other = fileOf(_letters[to].letter);
            hb_codepoint_t glyph;
            if (other != file && other != nowhere
                && !hb_font_get_nominal_glyph(_files[file].font, _letters[to].letter, &glyph))
                break;
        }
        append(from, to, _files[file], into, pen);
    }
}

void Font::append(std::size_t from, std::size_t to, const File& file, std::vector<Glyph>& into, float& pen) const {
    // Figures of one height and one width: numbers line up and do not tremble when they count.
    static constexpr hb_feature_t figures[] = {
        {HB_TAG('l', 'n', 'u', 'm'), 1, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
        {HB_TAG('t', 'n', 'u', 'm'), 1, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}};

    hb_buffer_clear_contents(_buffer);
    hb_buffer_set_content_type(_buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
    for (auto i = from; i < to; ++i) hb_buffer_add(_buffer, _letters[i].letter, _letters[i].at);
    hb_buffer_set_language(_buffer, _language);
    hb_buffer_set_direction(_buffer, HB_DIRECTION_LTR);
    hb_buffer_guess_segment_properties(_buffer);
    hb_shape(file.font, _buffer, figures, std::size(figures));

    unsigned count;
    const auto* infos = hb_buffer_get_glyph_infos(_buffer, &count);
    const auto* places = hb_buffer_get_glyph_positions(_buffer, &count);
    for (unsigned i = 0; i < count; ++i) {
        Glyph glyph{file.face, infos[i].codepoint, pen + float(places[i].x_offset) / file.em,
                    float(places[i].y_offset) / file.em, infos[i].cluster};
        bool isUnplaced = !places[i].x_offset && !places[i].y_offset && !places[i].x_advance && !into.empty();
        if (isUnplaced
            && hb_ot_layout_get_glyph_class(hb_font_get_face(file.font), infos[i].codepoint)
                   == HB_OT_LAYOUT_GLYPH_CLASS_MARK)
            attach(glyph, into.back());
        into.push_back(glyph);
        pen += float(places[i].x_advance) / file.em;
    }
}

void Font::attach(Glyph& accent, const Glyph& letter) const {
    auto extents = [&](const Glyph& glyph) {
        auto file = std::ranges::find(_files, glyph.face, &File::face);
        hb_glyph_extents_t box;
        hb_font_get_glyph_extents(file->font, glyph.index, &box);
        return std::array{float(box.x_bearing) / file->em, float(box.width) / file->em, float(box.y_bearing) / file->em,
                          float(box.y_bearing + box.height) / file->em};
    };
    auto [left, width, top, bottom] = extents(letter);
    auto [accentLeft, accentWidth, accentTop, accentBottom] = extents(accent);
    constexpr float gap = 0.06f;
    accent.x = letter.x + left + width / 2 - accentLeft - accentWidth / 2;
    accent.y = accentBottom > 0 ? std::max(0.f, top + gap - accentBottom) : std::min(0.f, bottom - gap - accentTop);
}

float Font::drop() const {
    const auto* face = _files[0].face;
    return float(face->ascender + face->descender) / 2 / float(face->units_per_EM);
}

float Font::widthOf(const Glyph& icon) const {
    return float(hb_font_get_glyph_h_advance(_files[0].font, icon.index)) / _files[0].em;
}

std::vector<std::string> Font::names() const {
    std::vector<std::string> all;
    for (FT_Long index = 1; index < _files[0].face->num_glyphs; ++index) {
        char name[64];
        if (!FT_Get_Glyph_Name(_files[0].face, FT_UInt(index), name, sizeof name)) all.push_back(name);
    }
    return all;
}

const Glyph* Font::named(std::string_view name) const {
    if (_named.empty())
        for (std::uint32_t index = 1; auto& each : names()) _named[each] = {_files[0].face, index++, 0, 0};
    auto found = _named.find(std::string(name));
    return found == _named.end() ? nullptr : &found->second;
}

}
