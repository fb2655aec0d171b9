/*
 * Holds a battle's data in one object: the choices inherited from QuestChoice, what the server
 * sent, and the state that changes as the battle goes on. QuestData::fields walks through the
 * members in a fixed order and gives many of them the path under which the reply has them.
 * QuestData::read uses that walk, then fills by hand several members that have no path there. The
 * small nested structs bundle values that are walked through together, each with a list of its
 * own.
 */
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "battle/data/Deck.h"
#include "battle/data/MapEffects.h"
#include "battle/data/QuestChoice.h"
#include "battle/data/QuestParts.h"
#include "battle/data/QuestResult.h"
#include "battle/data/Unused.h"

namespace Quest {

// How far a hit may pass the limit of damage, by how far the crew's levels were raised in all.
struct DamageLimitBreak {
    // One step of a table: the coefficient belongs to deck totals from the minimum to the maximum.
    // QuestData::read fills the three members by position, so reordering them would mix up the
    // numbers.
    int levelLimitBreakDeckTotalMin = 0;
    int levelLimitBreakDeckTotalMax = 0;
    double coefficient = 0;
};

// All that is known of the battle that is played, with its state where saves keep it here.
struct QuestData : QuestChoice {
    // A plain pair, so that a layer's position can be handed on as one field.
    struct Point {
        float x = 0;
        float y = 0;

        template <class Self, class Field>
        static void fields(Self& self, Field&& field) {
            listFields(field, self.x, self.y);
        }
    };
    // How far the background has scrolled, by layer.
    struct BackgroundState {
        std::array<Point, 3> layers;

        template <class Self, class Field>
        static void fields(Self& self, Field&& field) {
            // The layers are listed one by one; making the array longer does not add the new ones
            // here.
            listFields(field, self.layers[0], self.layers[1], self.layers[2]);
        }
    };
    struct ContinueState {
        int64_t value = -1;
        int popupStatus = 0;

        template <class Self, class Field>
        static void fields(Self& self, Field&& field) {
            listFields(field, self.value, self.popupStatus);
        }
    };
    struct WorkState {
        int directorState = 0;

        template <class Self, class Field>
        static void fields(Self& self, Field&& field) {
            // A single member needs no listFields, but the struct still makes up a level of its
            // own in the walk.
            field(self.directorState);
        }
    };
    struct Limits {
        // Stays 0 after QuestData::read, which fills the table of coefficients by deck total but
        // doesn't pick from it.
        double oneTrillionPenetrateCoefficient = 0;
        // 1: no continue saves the party.
        int forceGameOver = -1;

        template <class Self, class Field>
        static void fields(Self& self, Field&& field) {
            listFields(field, self.oneTrillionPenetrateCoefficient, self.forceGameOver);
        }
    };
    struct IntrusionEffect {
        double coefficient = 0;

        template <class Self, class Field>
        static void fields(Self& self, Field&& field) {
            // Has a name, unlike the members of the structs before it, because this struct is read
            // from an object of the reply.
            field(self.coefficient, "coefficient");
        }
    };
    struct MapGameEffects {
        // Wrapped in a struct because the reply has the list one level down, as "effects" within
        // "duration_effect".
        std::vector<MapGameEffect> effects;

        template <class Self, class Field>
        static void fields(Self& self, Field&& field) {
            field(self.effects, "effects");
        }
    };

    uint64_t userQuestId = 0;
    Background background;
    QuestSounds sounds;
    std::vector<Scenario> scenarios;
    std::string beginSpeechText;
    std::string beginSpeechVoiceFileName;
    int beginSpeechCharacterId = 0;
    // The reply only has the ids of these pages and of those for skills; title and number of
    // images come from the master data.
    std::vector<ActionHelp> leaderActionHelps;
    std::vector<ActionHelp> skillActionHelps;

    Deck allyDeck;
    std::vector<Wave> waves;
    // Kept apart from the waves, but their drops count among the quest's drops, too.
    EnemyGroup enemyHelpers;
    std::vector<EnemyCharacterMapping> enemyCharacterMappings;
    std::vector<Cooperation> cooperations;
    SkillData shipSkill;
    SkillData shipAbility;
    ShipReinforcement shipReinforcement;

    // How often a slot comes, by its code.
    std::map<int, int> chanceSlotRates;
    MapEffect mapEffect;
    CharacterBoost characterBoost;
    MapGameEffects mapGameEffect;
    IntrusionEffect mapGameIntrusionEffect;
    PlayerSupportBuff vinclaSupportEffect;
    SupportBuff allianceSupportEffect;
    // By Attribute.
    std::vector<int> trademarkBuffs = std::vector<int>(6, 0);

    // -1 for no limit.
    int continueLimit = -1;
    // As with continues, -1 stands for no limit.
    int turnLimit = -1;
    Limits questData2;
    // Not among the fields below; QuestData::read puts the entries in from the reply.
    std::vector<DamageLimitBreak> oneTrillionPenetrates;
    // By level.
    std::map<int, double> superCoopActivationCoefficients;
    int mapGameLapLevel = 0;
    int vinclaBossLevel = 0;

    std::vector<MissionMessage> missionMessages;

    QuestResult result;
    // QuestData::loadFellowRanks appends here, so a second call without a read in between would
    // list each ranking twice.
    std::vector<FellowRank> fellowRanks;
    // Copies of what allies, enemies of the waves and enemy helpers carry, gathered by
    // QuestData::read. Characters without a drop have no entry.
    std::vector<DropData> drops;
    // The numbers 0 to 99 in the order in which this battle draws them.
    std::vector<int> persistRandoms;
    BackgroundState backgroundState;
    ContinueState continueState;
    WorkState workState;

    // Takes over the reply to the quest's start. False, and nothing changes, when it is none.
    bool read(yajl_val reply);
    // Looks up the rankings among friends that the quest counts for.
    void loadFellowRanks();

    // Self may be const or not, so one list serves both for reading and for writing. The order of
    // the entries matters wherever they are told apart by place, so a new member should not be put
    // between others lightly. A slash in a name leads into an inner object: "ship/skill" is the
    // member "skill" of "ship".
    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.userQuestId, "user_quest_id");
        field(self.background, "background");
        // Has no name, as QuestData::read builds the deck itself; the same goes for the slot
        // rates, drops and help pages further down.
        field(self.allyDeck);
        field(self.waves, "enemies");
        field(self.enemyHelpers, "help_enemies");
        field(self.cooperations, "cooperations");
        field(self.scenarios, "scenario");
        field(self.shipSkill, "ship/skill");
        field(self.shipAbility, "ship/ability");
        field(self.shipReinforcement, "user_ship");
        field(self.sounds, "sounds");
        field(self.chanceSlotRates);
        field(self.mapEffect, "map_effect");
        field(self.characterBoost, "character_boost");
        field(self.mapGameEffect, "duration_effect");
        field(self.mapGameIntrusionEffect, "intrusion_enemy_effects");
        // The sender's name lies in the same object of the reply, but QuestData::read has to add
        // it afterwards.
        field(self.vinclaSupportEffect, "vincla/buff");
        field(self.allianceSupportEffect, "vincla/alliance_buff");
        // Belongs to no member; it holds a place in the order, as do the other unused entries.
        field(unused<std::vector<int>>);
        field(self.drops);
        field(self.missionMessages);
        field(self.fellowRanks);
        field(self.result);
        field(self.mapGameLapLevel, "map_game_lap_level");
        field(self.leaderActionHelps);
        field(self.enemyCharacterMappings, "enemy_character_mappings");
        field(self.prevQuestData);
        field(self.multiBattleData);
        field(self.vinclaBossLevel, "vincla_boss_level");
        // From here on come choices made before the battle. Without a name they are not looked for
        // under a path; QuestData::read carries them over from the old object.
        field(self.questId);
        field(self.areaId);
        field(self.clearCount);
        field(self.hasQuestConditionType4);
        field(self.deckType);
        field(self.deckPosition);
        field(self.mapGameBossPosition);
        field(self.colosseumData);
        field(unused<int, 7>);
        field(unused<std::vector<int>>);
        field(self.helper);
        field(self.backgroundState);
        field(self.continueState);
        field(self.beginSpeechText, "speech/begin/text");
        field(self.beginSpeechVoiceFileName, "speech/begin/voice_file_name");
        field(self.beginSpeechCharacterId, "speech/begin/character_id");
        field(self.workState);
        // The last argument repeats the member's starting value, so that "no limit" is -1 here as
        // well and not 0.
        field(self.continueLimit, "continue_limit", -1);
        field(self.turnLimit, "turn_limit", -1);
        field(self.increasedResultCoefficient);
        field(self.persistRandoms);
        field(self.skillActionHelps);
        field(self.voyageQuestMissionLevel, "voyage_quest_mission_level");
        field(self.trailBeginnerTutorial);
        field(self.trademarkBuffs);
        field(self.superCoopActivationCoefficients);
        // forceGameOver lies in here without a name, which is why QuestData::read looks at
        // "force_gameover" itself.
        field(self.questData2);
    }
};

}  // namespace Quest
