#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "db/master/MstCharacter.h"

// All characters of the game.
class MstCharacterModel : public masterdb::MstCharacter {
public:
    using MstCharacter::MstCharacter;

    static std::optional<MstCharacterModel> createModel(int characterId);
    static std::vector<MstCharacterModel> getAllModels();
    // Many at once, for lists. Unknown ids have no entry.
    static std::map<int, MstCharacterModel> getModels(const std::vector<int>& characterIds);

    // -1 or an empty text for an unknown character.
    static int getRarity(int characterId);
    static std::string getCharacterName(int characterId);
    static int getCharacterGroupType(int characterId);
    static int getCharacterAttribute(int characterId);

    // Whose pictures its skill shows; -1 for an unknown character.
    static int getSkillEffectId(int characterId);

    // The character that consists of this one and another; -1 for none.
    static int getParentVersusCharacterId(int characterId);

    std::vector<int64_t> getMatchingIds() const;
    std::vector<int64_t> getPotentialIds() const;
    std::vector<int64_t> getSupportIds() const;

    // The highest experience by the step of the level limit break.
    static std::map<int, int> createLevelLimitBreakLimitExpMap(const std::string& json);

    // The words that list filters test: 16 bits for the character itself and 16 for each of its
    // first three child characters.
    static int64_t getAttributeFilter(int attributeId, bool hasChildren);
    static int getTypeFilter(int characterType);
    static int64_t addAttributeToAttributesForFilter(int64_t word, int attributeId, int lane,
                                                     bool hasChildren);
    // -1 stands for no second type.
    static int64_t addTypeToTypesForFilter(int64_t word, int type, int subType, int lane);

    // What an imported row tells of its child characters.
    void importOthers(yajl_val json);
};
