#include "engine/base/Document.h"

#include <fmt/format.h>
#include <memory>
#include <yaml.h>

namespace tindlewick {
namespace {

using Shape = Document::Shape;

/// Builds the tree from the parser's events. Nothing recurses, so a file may not exhaust the stack.
class TreeBuilder {
public:
    Document root;

    void add(Shape shape, int line, const unsigned char* tag, std::string text) {
        if (expectsKey()) {
            if (shape != Shape::Text) throw DocumentError{line, "a key must be a plain text"};
            auto& level = _open.back();
            if (level.node->find(text)) throw DocumentError{line, fmt::format("'{}' is given twice", text)};
            level.key = std::move(text);
            level.hasKey = true;
            return;
        }
        auto* node = &root;
        if (!_open.empty()) {
            auto& level = _open.back();
            node = &level.node->items.emplace_back();
            node->key = std::exchange(level.key, {});
            level.hasKey = false;
        }
        node->shape = shape;
        node->line = line;
        node->text = std::move(text);
        if (tag) node->tag = reinterpret_cast<const char*>(tag) + 1;    // without its "!"
        if (shape == Shape::Text) return;
        if (_open.size() == deepest) throw DocumentError{line, "nested too deeply"};
        _open.push_back({node, {}, false});
    }
    void close() { _open.pop_back(); }

private:
    static constexpr std::size_t deepest = 100;
    struct Level {
        Document* node;
        std::string key;
        bool hasKey;
    };
    bool expectsKey() const { return !_open.empty() && _open.back().node->shape == Shape::Map && !_open.back().hasKey; }
    std::vector<Level> _open;
};

}

const Document* Document::find(std::string_view name) const {
    for (auto& item : items)
        if (item.key == name) return &item;
    return nullptr;
}

Document readYaml(std::string_view text) {
    yaml_parser_t parser;
    yaml_parser_initialize(&parser);
    std::unique_ptr<yaml_parser_t, decltype(&yaml_parser_delete)> closing(&parser, yaml_parser_delete);
    yaml_parser_set_input_string(&parser, reinterpret_cast<const unsigned char*>(text.data()), text.size());

    TreeBuilder tree;
    for (;;) {
        yaml_event_t event;
        if (!yaml_parser_parse(&parser, &event))
            throw DocumentError{int(parser.problem_mark.line) + 1, parser.problem ? parser.problem : "unreadable"};
        std::unique_ptr<yaml_event_t, decltype(&yaml_event_delete)> freeing(&event, yaml_event_delete);
        int line = int(event.start_mark.line) + 1;
        switch (event.type) {
        case YAML_SCALAR_EVENT: {
            auto& scalar = event.data.scalar;
            tree.add(Shape::Text, line, scalar.tag, {reinterpret_cast<char*>(scalar.value), scalar.length});
            break;
        }
        case YAML_SEQUENCE_START_EVENT: tree.add(Shape::List, line, event.data.sequence_start.tag, {}); break;
        case YAML_MAPPING_START_EVENT: tree.add(Shape::Map, line, event.data.mapping_start.tag, {}); break;
        case YAML_SEQUENCE_END_EVENT:
        case YAML_MAPPING_END_EVENT: tree.close(); break;
        case YAML_ALIAS_EVENT: throw DocumentError{line, "aliases are not read here: write the value again"};
        case YAML_DOCUMENT_START_EVENT:
            if (tree.root.shape != Shape::Empty) throw DocumentError{line, "a file holds one document only"};
            break;
        case YAML_STREAM_END_EVENT: return std::move(tree.root);
        default: break;
        }
    }
}

}
