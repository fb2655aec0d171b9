/*
 * Reads option skills from the server's character object and turns them into one text for a
 * database column and back. The text is Base64 of a msgpack array of number pairs; packing and
 * unpacking must agree on the order id, plus, or rows already stored would read wrongly.
 */
#include "db/models/user/OptionSkills.h"

#include <msgpack.hpp>

#include "framework/core/Base64.h"
#include "framework/core/Log.h"
#include "framework/json/ServerObject.h"

namespace {

constexpr int kSlots = 5;

using Packed = std::vector<std::array<int, 2>>;

}  // namespace

std::vector<TeamSkill> parseOptionSkill(yajl_val character) {
    const ServerObject json(character);
    std::vector<TeamSkill> skills;
    for (int slot = 1; slot <= kSlots; ++slot) {
        const std::string name = "option_skill_" + std::to_string(slot);
        const TeamSkill skill{static_cast<int>(json.integer((name + "_id").c_str())),
                              static_cast<int>(json.integer((name + "_plus").c_str()))};
        // One nonzero number is enough to keep a slot. The slot's number isn't kept: skills in
        // slots 1 and 4 become elements 0 and 1.
        if (skill.id || skill.plus) {
            skills.push_back(skill);
        }
    }
    return skills;
}

std::string packOptionSkills(const std::vector<TeamSkill>& skills) {
    Packed packed;
    for (const TeamSkill& skill : skills) {
        packed.push_back({skill.id, skill.plus});
    }
    msgpack::sbuffer buffer;
    msgpack::pack(buffer, packed);
    return encodeBase64({buffer.data(), buffer.size()});
}

std::vector<TeamSkill> unpackOptionSkills(const std::string& text) {
    const std::string bytes = decodeBase64(text);
    std::vector<TeamSkill> skills;
    try {
        for (const auto& [id, plus] :
             msgpack::unpack(bytes.data(), bytes.size()).get().as<Packed>()) {
            skills.push_back({id, plus});
        }
    } catch (const std::exception& error) {
        // An empty text holds no msgpack value and throws too, but simply means no skills, so it
        // isn't logged.
        if (!text.empty()) {
            logMessage(LogLevel::Warning, "OptionSkills", "%s", error.what());
        }
        skills.clear();
    }
    return skills;
}
