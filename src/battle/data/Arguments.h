#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Quest {

struct Criteria;
struct SkillEffect;

// The parameters of an effect or condition: a text for each key, read as a number or list where it
// is asked for. A key that is missing gives the fallback, an empty text 0.
class Arguments {
public:
    using Texts = std::map<std::string, std::string, std::less<>>;

    Arguments() = default;
    Arguments(Texts texts) : m_texts(std::move(texts)) {}

    // Takes over every member of an object. Lists stay JSON texts; objects and nulls are left out.
    void read(yajl_val object);

    bool has(const char* key) const { return m_texts.contains(key); }
    int64_t integer(const char* key, int64_t fallback = 0) const;
    double number(const char* key, double fallback = 0) const;
    std::string text(const char* key, const std::string& fallback = {}) const;
    std::vector<int> integers(const char* key) const;
    // Of characters in somebody's possession, and of enemies.
    std::vector<uint64_t> ids(const char* key) const;
    std::vector<double> numbers(const char* key) const;
    std::vector<std::string> strings(const char* key) const;
    // From the text of a JSON array of effects.
    std::vector<SkillEffect> effects(const char* key) const;
    // Whom a skill's effect touches; worked out once.
    const Criteria& criteria() const;

    void set(const std::string& key, std::string text);
    void remove(const std::string& key);
    const Texts& texts() const { return m_texts; }

private:
    const std::string* find(const char* key) const;

    Texts m_texts;
    mutable std::shared_ptr<const Criteria> m_criteria;
};

}  // namespace Quest
