#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/Geometry.h"

class CharacterDataLite;
class RZCharacterIconSprite;
class RZSSPlayer;
namespace engine {
class Node;
class Sprite;
}  // namespace engine
namespace rzlayout {
class Layout;
}

// The pictures of characters. They can show one in other illustrations than its own, which the
// player chooses or which belong to certain other characters. A missing picture is logged and stood
// in for by an empty one; only animations are null then.
namespace UtilityForCharacter {

// ---- icons ----
std::string getCharacterIconFilename(int characterId);
// In an illustration that the character shares with others.
std::string getImmersiveCharacterIconFileName(int64_t characterId,
                                              const std::vector<int64_t>& illustCharacterIds);
// The empty picture for an id below 0.
RZCharacterIconSprite* createNormalCharacterIconSprite(int characterId);
RZCharacterIconSprite* createNormalImmersiveCharacterIconSpriteFromId(
    int characterId, const std::vector<int64_t>& illustCharacterIds);
RZCharacterIconSprite* createBlankNormalCharacterIconSprite();
RZCharacterIconSprite* createAddNormalCharacterIconSprite();
RZCharacterIconSprite* createNormalCharacterCleanIconSprite();
// As wide as the layout, in its place; in a parent that lies at an origin.
RZCharacterIconSprite* createNormalCharacterIconSprite(int characterId,
                                                       const rzlayout::Layout& layout,
                                                       const engine::Point& origin = {});
RZCharacterIconSprite* createNormalCharacterIconSprite(const CharacterDataLite& character,
                                                       const rzlayout::Layout& layout,
                                                       const engine::Point& origin = {});
RZCharacterIconSprite* createNormalCharacterIconSprite(const std::string& fileName,
                                                       const rzlayout::Layout& layout,
                                                       const engine::Point& origin = {});
RZCharacterIconSprite* createImmersiveCharacterIconSprite(const CharacterDataLite& character,
                                                          const rzlayout::Layout& layout,
                                                          const engine::Point& origin = {});
RZCharacterIconSprite* createImmersiveCharacterIconLayoutSpriteFromID(
    const CharacterDataLite& character, const std::vector<int64_t>& illustCharacterIds,
    const rzlayout::Layout& layout, const engine::Point& origin = {});
RZCharacterIconSprite* createBlankNormalCharacterIconSprite(const rzlayout::Layout& layout);
// Of the master data, for lists of what there is.
RZCharacterIconSprite* createIconWithVersusMark(int64_t characterId);
// For a question about characters that will be gone: all that they may be missed for.
RZCharacterIconSprite* createIconWithCounts(const CharacterDataLite& character);

// ---- figures ----
engine::Sprite* createCharacterEntireSprite(int characterId);
engine::Sprite* createCroppingCharacterEntireSprite(int characterId);
engine::Sprite* createCharacterEntireMaskSprite(int characterId);
engine::Sprite* getWorldMapCharacterSprite(int characterId);
std::string getCharacterEntireFilename(int characterId);
std::string getCroppingCharacterEntireFilename(int characterId);
std::string getCharacterLiteSkillFilename(int characterId);
std::string getCharacterSpeechFilename(int characterId);
std::string getWorldMapCharacterFilename(int characterId);
std::string getImmersiveCharacterEntireFilename(int64_t characterId, int64_t illustId);
engine::Sprite* createImmersiveCharacterEntireSprite(int64_t characterId, int64_t illustId);

// As large as the screen; few characters have one.
bool isDekaCharacter(int characterId);
std::string getDekaCharacterEntireFilename(int characterId);
engine::Sprite* createDekaCharacterEntireSprite(int characterId);
// In the illustration that the player has chosen for one of his characters.
std::string getImmersiveDekaCharacterFileName(int64_t characterId, uint64_t userCharacterId);
engine::Sprite* createSelectDekaCharacterEntireSprite(int64_t characterId,
                                                      uint64_t userCharacterId);
std::string getImmersiveDekaCharacterFileNameFromImmersiveId(int64_t characterId, int64_t illustId);
engine::Sprite* createImmersiveDekaCharacterEntireSprite(int64_t characterId, int64_t illustId);

// The figure as the effect pencil has painted it; null without a step or an animation.
RZSSPlayer* createEffectedCharacterEntireSSPlayer(int characterId, int step);
RZSSPlayer* createEffectedImmersiveCharacterEntireSSPlayer(int64_t characterId, int64_t illustId,
                                                           int step);

// ---- movies ----
std::string getMotionIllustFileName(int64_t characterId);
std::string getImmersiveIllustFileName(int64_t illustId);

// ---- small marks ----
engine::Sprite* createCharacterTypeIcon(int type);
engine::Sprite* createMultipleCharacterTypeIcon(int type);
engine::Sprite* createCharacterTypeName(int type);
// Null for an unknown attribute, as the empty name is.
engine::Sprite* createCharacterAttributeIcon(int attribute);
std::string getQuestAttributeIconFilename(int attribute);
std::string getCharacterPosterImageFilename(int rank);
// Null for the blank character.
engine::Node* createSupportLevelIcon(const CharacterDataLite& character);

}  // namespace UtilityForCharacter
