#include "framework/json/JsonTree.h"

#include "framework/json/Parser.h"

JsonTree::JsonTree(const std::string& text) {
    const auto parser = std::make_shared<rizud::alt_json::Parser>();
    if (parser->parse(text.c_str()) == 0) {
        m_root = {parser, parser->root};
    }
}

std::span<const yajl_val> arrayItems(yajl_val value) {
    return YAJL_IS_ARRAY(value) ? std::span(value->u.array.values, value->u.array.len)
                                : std::span<yajl_val>();
}

std::vector<std::pair<const char*, yajl_val>> objectMembers(yajl_val value) {
    std::vector<std::pair<const char*, yajl_val>> members;
    for (size_t i = 0; YAJL_IS_OBJECT(value) && i < value->u.object.len; ++i) {
        members.emplace_back(value->u.object.keys[i], value->u.object.values[i]);
    }
    return members;
}
