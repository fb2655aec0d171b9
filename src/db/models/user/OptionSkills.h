#pragma once

#include <yajl/yajl_tree.h>

#include <string>
#include <vector>

// One option skill of a character.
struct TeamSkill {
    int id = 0;
    int plus = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.id);
        field(self.plus);
    }
};

// The option skills of a character object of the server. Empty slots are left out.
std::vector<TeamSkill> parseOptionSkill(yajl_val character);

// The text that columns named TeamSkills hold. A text that is none reads as no skills.
std::string packOptionSkills(const std::vector<TeamSkill>& skills);
std::vector<TeamSkill> unpackOptionSkills(const std::string& text);
