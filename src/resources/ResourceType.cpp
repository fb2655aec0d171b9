/*
 * Translates between resource types and the type names of the server's list, using one table for
 * both directions. From a type to its names is a plain lookup. The way back considers only types
 * with a single name, because several types share names. Packaged files have no names and are
 * found with packagedFileOf() instead.
 */
#include "resources/ResourceType.h"

#include <algorithm>
#include <map>

#include "framework/core/KorvelCommon.h"

namespace {

using Names = std::map<RESOURCE_TYPE, std::vector<std::string>>;

// Built on the first call and not changed afterwards, so type2TypeName() can hand out references
// into it. Packaged files, RESOURCE_QUEST and RESOURCE_ALL have no row.
const Names& names() {
    static const Names names{
        {RESOURCE_DATABASE, {"sqlite_database"}},
        {RESOURCE_AREA_MAP, {"area_map"}},
        {RESOURCE_BANNER, {"banner"}},
        {RESOURCE_CHARACTERS, {"character", "character_sd", "character_immersive_illust"}},
        {RESOURCE_CHARACTER_PICTURES, {"character", "character_immersive_illust"}},
        {RESOURCE_CHARACTER_FACE, {"character_face"}},
        {RESOURCE_CHARACTER_SD, {"character_sd"}},
        {RESOURCE_CHARACTER_SKILL, {"character_skill"}},
        {RESOURCE_QUEST_MAP, {"quest_map"}},
        {RESOURCE_SCENARIO, {"scenario"}},
        {RESOURCE_SHIP, {"ship"}},
        {RESOURCE_BUR_RIN, {"bur_rin"}},
        {RESOURCE_WORLD_MAP, {"world_map"}},
        {RESOURCE_VE, {"ve"}},
        {RESOURCE_UI, {"ui"}},
        {RESOURCE_SE, {"se"}},
        {RESOURCE_BGM, {"bgm"}},
        {RESOURCE_VOICE, {"voice"}},
        {RESOURCE_KIT_BGM, {"bgm_criware"}},
        {RESOURCE_KIT_VOICE, {"voice_criware"}},
        {RESOURCE_KIT_SE, {"se_criware"}},
        {RESOURCE_CAMPAIGN, {"campaign"}},
        {RESOURCE_EVENT, {"event"}},
        {RESOURCE_APP_INFO, {"app_info"}},
        {RESOURCE_TEAM_SKILL, {"team_skill"}},
        {RESOURCE_COLOSSEUM, {"colosseum"}},
        {RESOURCE_MAP_GAME, {"map_game"}},
        {RESOURCE_POTENTIAL_SKILL, {"potential_skill"}},
        {RESOURCE_COLLECTION_GET, {"collection_get"}},
        {RESOURCE_COLLECTION_BASE, {"collection_base"}},
        {RESOURCE_CHARACTER_MOVIE, {"character_illustmovie"}},
        {RESOURCE_CHARACTER_IMMERSIVE_ILLUST, {"character_immersive_illust"}},
        {RESOURCE_CHARACTER_IMMERSIVE_MOVIE, {"character_immersive_movie"}},
        {RESOURCE_CHARACTERS_WITH_VOICE,
         {"character", "character_sd", "character_immersive_illust", "character_face",
          "voice_criware"}},
    };
    return names;
}

}  // namespace

const std::vector<std::string>& type2TypeName(RESOURCE_TYPE type) {
    // Static, because the function returns a reference even for a type without a row.
    static const std::vector<std::string> none;
    const auto found = names().find(type);
    return found == names().end() ? none : found->second;
}

bool hasTypeName(RESOURCE_TYPE type, std::string_view name) {
    const auto& names = type2TypeName(type);
    // False for every name when the type has no row. RESOURCE_ALL thus matches nothing here, and
    // callers have to treat it apart.
    return std::find(names.begin(), names.end(), name) != names.end();
}

RESOURCE_TYPE typeName2Type(std::string_view name) {
    // This name occurs only in types that have several, so the loop below would miss it and the
    // answer would be RESOURCE_ALL.
    if (name == "character") {
        return RESOURCE_CHARACTER_PICTURES;
    }
    // Asking for a single name makes the answer unambiguous: "character_sd" gives
    // RESOURCE_CHARACTER_SD, although RESOURCE_CHARACTERS contains it too. A new type that has
    // another's only name would break this, as the lower enum value would win.
    for (const auto& [type, names] : names()) {
        // Nobody may leave these effects out of a download.
        if (type != RESOURCE_VE && names.size() == 1 && names[0] == name) {
            return type;
        }
    }
    return RESOURCE_ALL;
}

const char* packagedFileOf(RESOURCE_TYPE type) {
    switch (type) {
    case RESOURCE_MAIN_FILE: return KorvelCommon::m_enced_res_file;
    case RESOURCE_OPENING_FILE: return KorvelCommon::m_enced_opening_res_file;
    case RESOURCE_LOADING_FILE: return KorvelCommon::m_enced_loading_res_file;
    case RESOURCE_FILLER_FILE: return KorvelCommon::m_enced_fillinspace_res_file;
    default: return nullptr;
    }
}
