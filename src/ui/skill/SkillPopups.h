#pragma once

#include "data/character/ArenaSkills.h"
#include "data/character/CharacterDataDetail.h"
#include "ui/skill/SkillPopup.h"

class RZPopupWindow;
class TeamSkills;
struct ShipData;

// The popups that explain a character's skills. Those of members or forms stand below each other.
// The caller adds one over a touch-stop layer; its button has the tag SkillPopup::OK_TAG.
namespace SkillPopups {

// ---- in quests ----
RZPopupWindow* createSkillDetailPopup(const CharacterDataDetail& character,
                                      const TapAction& okAction, int priority);
RZPopupWindow* createCaptainDetailPopup(const CharacterDataDetail& character,
                                        const TapAction& okAction, int priority);
// The first or the second one.
RZPopupWindow* createMemberSkillDetailPopup(const CharacterDataDetail& character, int number,
                                            const TapAction& okAction, int priority);
RZPopupWindow* createPotentialSkillDetailPopup(int skillId, int level, bool isLocked,
                                               const TapAction& okAction, int priority);
// A level below 0 shows the skill as nobody has it.
RZPopupWindow* createSupportSkillDetailPopup(int skillId, int level, bool isLocked,
                                             const TapAction& okAction, int priority);
// Whom the skill is for.
SkillPopup::Sections explainSupportTargets(int skillId);
RZPopupWindow* createExceedAttributeSkillDetailPopup(const CharacterDataDetail& character,
                                                     const TapAction& okAction, int priority);
RZPopupWindow* createExceedTypeSkillDetailPopup(const CharacterDataDetail& character,
                                                const TapAction& okAction, int priority);
RZPopupWindow* createExceedMultipleSkillDetailPopup(const CharacterDataDetail& character,
                                                    const TapAction& okAction, int priority);
RZPopupWindow* createVersusSkillDetailPopup(const CharacterDataDetail& character,
                                            const TapAction& okAction, int priority);
// One of the potential skills that have a part of their own in a fight, with a tab for each level:
// &CharacterDataDetail::lastTap, superCooperation, rushAttack or superCooperationBoost.
using SpecialSkill = CharacterDataDetail::SpecialPotentialSkill CharacterDataDetail::*;
RZPopupWindow* createSpecialPotentialSkillDetailPopup(const CharacterDataDetail& character,
                                                      SpecialSkill skill, const TapAction& okAction,
                                                      int priority);
RZPopupWindow* createBoostIconDetailPopup(const std::string& title, const std::string& text,
                                          bool hasIcon, const TapAction& okAction, int priority);

// ---- of a whole crew ----
RZPopupWindow* createTeamSkillDetailPopup(int type, int plus, bool isLocked,
                                          const TapAction& okAction, int priority);
// All team skills on boards, which act when a finger comes down; their tags are the types.
RZPopupWindow* createTeamSkillListPopup(const TeamSkills& skills, const TapAction& boardAction,
                                        const TapAction& okAction, int priority);

// ---- level limit break ----
RZPopupWindow* createLevelLimitBreakDetailPopup(const CharacterDataDetail& character,
                                                const TapAction& okAction, int priority);
// The same with what luck is beside it.
RZPopupWindow* createLevelLimitBreakAndLuckDetailPopup(const CharacterDataDetail& character,
                                                       const TapAction& okAction, int priority);

// ---- in the arena ----
// Turns until a skill can be used again; a broken limit makes them fewer.
int getChargeIntervalTime(const CharacterDataDetail& character, int interval);
// With the super skill, if there is one. Some screens don't know the turns.
RZPopupWindow* createActiveSkillDetailWindow(const CharacterDataDetail& character, SuperSkill super,
                                             bool hidesChargeTime, const TapAction& okAction,
                                             int priority);
RZPopupWindow* createPassiveSkillDetailWindow(const CharacterDataDetail& character,
                                              const TapAction& okAction, int priority);
// The burst first, or what the character does as the leader.
RZPopupWindow* createPiratesGPSwitchSkillDetailPopup(const CharacterDataDetail& character,
                                                     bool showsLeaderFirst,
                                                     const TapAction& okAction, int priority);

// ---- in co-op quests ----
RZPopupWindow* createCoopCaptainSkillDetailPopup(const CharacterDataDetail& character,
                                                 const TapAction& okAction, int priority);
RZPopupWindow* createCoopSkillDetailPopup(const CharacterDataDetail& character,
                                          const TapAction& okAction, int priority);
RZPopupWindow* createCoopActionDetailPopup(const CharacterDataDetail& character,
                                           const TapAction& okAction, int priority);

// ---- of ships ----
// The first or the second thing that a ship gains once its parts are good enough.
RZPopupWindow* createShipLevelBoostDetailPopup(const ShipData& ship, int phase,
                                               const TapAction& okAction, int priority);

}  // namespace SkillPopups
