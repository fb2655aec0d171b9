#include "framework/json/JsonTree.h"

#include "framework/json/Parser.h"

JsonTree::JsonTree(const std::string& text) {
    const auto parser = std::make_shared<rizud::alt_json::Parser>();
    if (parser->parse(text.c_str()) == 0) {
        m_root = {parser, parser->root};
    }
}
