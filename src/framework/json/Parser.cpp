#include "framework/json/Parser.h"

namespace rizud::alt_json {

namespace {

// Trees are freed by recursion, on threads with small stacks.
constexpr int kMaxDepth = 1000;

// The end of the string or comment that starts here, or of the single character.
const char* skipToken(const char* at) {
    if (*at == '"') {
        for (++at; *at && *at != '"'; ++at) {
            at += *at == '\\' && at[1];
        }
    } else if (*at == '/' && at[1] == '/') {
        while (at[1] && at[1] != '\n') {
            ++at;
        }
    } else if (*at == '/' && at[1] == '*') {
        for (at += 2; *at && !(*at == '*' && at[1] == '/'); ++at) {
        }
        at += *at == '*';
    }
    return *at ? at + 1 : at;
}

bool isTooDeep(const char* text) {
    int depth = 0;
    for (const char* at = text; *at && depth <= kMaxDepth; at = skipToken(at)) {
        depth += *at == '[' || *at == '{';
        depth -= *at == ']' || *at == '}';
    }
    return depth > kMaxDepth;
}

}  // namespace

Parser::~Parser() {
    yajl_tree_free(root);
}

int Parser::parse(const char* text) {
    if (!text) {
        return 1;
    }
    yajl_tree_free(root);
    root = isTooDeep(text) ? nullptr : yajl_tree_parse(text, nullptr, 0);
    return root ? 0 : 2;
}

}  // namespace rizud::alt_json
