/*
 * Turns the server's JSON text of a fight into a FightDescription, or into nothing when the stage,
 * a team or the starting time is missing. FightDescription::read parses the text, finds the stage
 * and reads the kind of fight first, as the stage's field depends on it. Then each team is read
 * from its deck: fighters with their skills and behaviours, sorted into field and reserves, after
 * which free places are filled. Numbers are either clamped or cut to 32 bits on the way in. The
 * yajl values handed around are pointers into the parsed tree, which therefore has to outlive
 * them.
 */
#include "arenafight/data/FightDescription.h"

#include <algorithm>
#include <climits>
#include <iterator>

#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"

namespace arenafight {
namespace {

constexpr size_t kFieldPlaces = 5;
constexpr size_t kReserves = 3;
constexpr int kMostHealth = 999'999'999;
constexpr int kMostValue = 9'999'999;
constexpr int kLargestUnit = 5;
constexpr int kMostTurns = 10;
constexpr int kMostLimitSeconds = 3600;
// Stands in for a seed of 0.
constexpr uint32_t kUnsetSeed = 5489;

// Place 1 is at index 0. The teams mirror each other: the two columns of a place add up to 15, as
// 6 and 9 or 5 and 10, and the rows are equal.
constexpr PerTeam<std::array<Cell, kFieldPlaces>> kStarts{
    {{{6, 2}, {6, 3}, {6, 4}, {5, 4}, {5, 2}}}, {{{9, 2}, {9, 3}, {9, 4}, {10, 4}, {10, 2}}}};

// Fights of these kinds have the built-in field, whatever their stage says.
bool hasOwnField(FightType type) {
    // For all other kinds readStage takes pictures, music and cells from the stage.
    return type != FightType::Computer && type != FightType::Trail;
}

// Compares in 64 bits and narrows afterwards, so that 5'000'000'000 becomes the upper limit
// instead of wrapping round.
int within(int64_t value, int least, int most) {
    return static_cast<int>(std::clamp<int64_t>(value, least, most));
}

// Wraps where within() would clamp: 4'294'967'297 becomes 1.
int low32(int64_t value) {
    return static_cast<int>(value);
}

bool isFree(const std::vector<FighterDescription>& field, int position) {
    return std::ranges::none_of(field,
                                [position](const auto& each) { return each.position == position; });
}

// Places count from 1, the array from 0: place 4 of the other team is {10, 4}. Any other position,
// as that of a reserve, gets the corner {1, 1} until fillField gives it a place.
Cell startOf(Team team, int position) {
    return position >= 1 && position <= static_cast<int>(kFieldPlaces) ? kStarts[team][position - 1]
                                                                       : Cell{1, 1};
}

Behaviour readBehaviour(const ServerObject& source) {
    Behaviour behaviour;
    behaviour.name = source.text("description");
    behaviour.icon = source.text("icon_file_name");
    // A new Behaviour starts as OwnFactor, so this has to be set. Without an object in data_json
    // it remains an attack with factor 1 and no effects.
    behaviour.kind = static_cast<int>(BehaviourKind::Attack);
    const yajl_val data = source.member("data_json");
    if (YAJL_IS_OBJECT(data)) {
        constexpr double kMostFactor = 1e6;
        const ServerObject numbers(data);
        const yajl_val factor = numbers.member("coefficient");
        behaviour.kind = low32(numbers.integer("behavior_type"));
        // Once there is an object, a coefficient that is missing or no number gives 0, not the 1
        // of a new Behaviour. Negative ones become 0 too.
        behaviour.factor =
            YAJL_IS_DOUBLE(factor)
                ? static_cast<float>(std::clamp(YAJL_GET_DOUBLE(factor), 0.0, kMostFactor))
                : 0;
        behaviour.effects = readEffects(numbers.member("data"));
    }
    return behaviour;
}

// Only the first pattern counts. Without one the target type stays at the 3 it has from the start.
void readPattern(FighterDescription& fighter, yajl_val patterns) {
    const auto items = arrayItems(patterns);
    if (!items.empty()) {
        const ServerObject pattern(items.front());
        fighter.targetType = low32(pattern.integer("target_type"));
        for (const yajl_val behaviour : pattern.items("behaviors")) {
            fighter.behaviours.push_back(readBehaviour(ServerObject(behaviour)));
        }
    }
    if (fighter.behaviours.empty()) {
        // Leaves at least one behaviour in the list, here one of kind OwnFactor with factor 1, so
        // that a fighter has something to do in his turn.
        fighter.behaviours.emplace_back();
    }
}

// A captain's skills have no numbers of their own, but that of the ability.
std::shared_ptr<const Skill> readCaptainsSkill(const ServerObject& ability, const char* key) {
    const auto skill = readSkill(ability.member(key));
    if (!skill) {
        return nullptr;
    }
    // The skill that was read is const and may be shared, so the number goes into a copy.
    Skill numbered = *skill;
    numbered.id = low32(ability.integer("id"));
    return std::make_shared<const Skill>(std::move(numbered));
}

void readSkills(FighterDescription& fighter, const ServerObject& source) {
    fighter.activeSkill = readSkill(source.member("active_skill"));
    fighter.superSkill = readSkill(source.member("super_active_skill"));
    fighter.passiveSkill = readSkill(source.member("passive_skill"));
    // This looks at the JSON and not at the skills made from it: one object under either key is
    // enough to keep gp_ability out. Otherwise both skills from there replace what was read above,
    // and both carry the same number.
    if (!YAJL_IS_OBJECT(source.member("active_skill")) &&
        !YAJL_IS_OBJECT(source.member("passive_skill"))) {
        const ServerObject captains = source.object("gp_ability");
        fighter.activeSkill = readCaptainsSkill(captains, "burst");
        fighter.passiveSkill = readCaptainsSkill(captains, "leader_skill");
    }
    // The order of these keys becomes the order of the abilities, in which they are later asked
    // and draw their chances. Nulls are left out because the rules dereference each entry without
    // a test.
    for (const char* const key :
         {"ability", "ability_2", "ability_3", "ability_4", "limit_break_ability"}) {
        if (auto ability = readSkill(source.member(key))) {
            fighter.abilities.push_back(std::move(ability));
        }
    }
}

// The id comes from the caller, by place in the deck; the server's own numbers for the character
// don't name him in the fight.
FighterDescription readFighter(yajl_val object, FighterId id, Team team) {
    const ServerObject source(object);
    FighterDescription fighter;
    fighter.id = id;
    fighter.position = low32(source.integer("position"));
    fighter.start = startOf(team, fighter.position);
    fighter.characterId = low32(source.integer("character_id"));
    fighter.groupId = low32(source.integer("character_group_id"));
    fighter.attribute = low32(source.integer("attribute"));
    fighter.type = low32(source.integer("character_type"));
    fighter.subType = low32(source.integer("sub_character_type"));
    fighter.style = low32(source.integer("pirates_style"));
    for (const yajl_val tag : source.items("character_tags")) {
        fighter.tags.push_back(low32(rizud::alt_json::ValueMediator::asInteger(tag, 0)));
    }
    // A health that is missing, 0 or negative becomes 1, so nobody enters the fight without any.
    fighter.health = within(source.integer("health", 1), 1, kMostHealth);
    fighter.attack = within(source.integer("attack_damage"), 0, kMostValue);
    fighter.restoration = within(source.integer("restoration"), 0, kMostValue);
    fighter.armour = within(source.integer("defense"), 0, kMostValue);
    fighter.speed = within(source.integer("speed"), 0, kMostValue);
    // A missing size means the 2 of a new description, but a size of 0 that was sent becomes 1.
    fighter.unitSize = within(source.integer("unit_size", fighter.unitSize), 1, kLargestUnit);
    fighter.reach = low32(source.integer("attack_destination"));
    fighter.turns = within(source.integer("behavior_count", 1), 1, kMostTurns);
    readSkills(fighter, source);
    readPattern(fighter, source.member("pirates_behavior_patterns"));

    fighter.combo = low32(source.integer("combo"));
    fighter.tapDifficulty = source.text("tap_difficulty");
    fighter.motionPrefix = source.text("motion_ssd_prefix");
    fighter.formPrefix = source.text("replace_file_prefix");
    fighter.form = low32(source.integer("pirates_sub_status_index", -1));
    fighter.hitEffect = source.text("hit_effect_ssd");
    fighter.hitTexture = source.text("hit_effect_texture");
    for (const yajl_val sound : source.items("hit_sounds")) {
        // An entry that is no string becomes an empty name, so that the sounds after it keep their
        // index.
        fighter.hitSounds.emplace_back(YAJL_IS_STRING(sound) ? YAJL_GET_STRING(sound) : "");
    }
    fighter.level = low32(source.integer("level"));
    fighter.rarity = low32(source.integer("rarity"));
    return fighter;
}

// Reserves come onto places that are left free.
void fillField(TeamDescription& team, Team side) {
    // Goes through the places upwards and gives each free one to the first reserve in line. With
    // fighters on 1 and 3 and three reserves, these come onto 2, 4 and 5. The size is tested too,
    // since fighters may share a place: with 1, 1, 2 and 3 taken, one reserve comes onto 4 and 5
    // stays empty.
    for (int place = 1; place <= static_cast<int>(kFieldPlaces); ++place) {
        if (team.field.size() < kFieldPlaces && !team.reserves.empty() &&
            isFree(team.field, place)) {
            // Moved out before the erase, which closes the gap and keeps the others in order. The
            // newcomer keeps his id, but place and start are new.
            FighterDescription newcomer = std::move(team.reserves.front());
            team.reserves.erase(team.reserves.begin());
            newcomer.position = place;
            newcomer.start = startOf(side, place);
            team.field.push_back(std::move(newcomer));
        }
    }
    // Ids are unique within a team, so the order is definite even when two fighters have the same
    // place.
    std::ranges::sort(team.field, [](const auto& a, const auto& b) {
        return std::pair(a.position, a.id) < std::pair(b.position, b.id);
    });
    // Has to follow the sort, as it drops the fighters with the highest places. More than five can
    // come together when positions repeat or lie below 1. The minimum keeps resize from adding
    // empty fighters.
    team.field.resize(std::min(team.field.size(), kFieldPlaces));
    team.reserves.resize(std::min(team.reserves.size(), kReserves));
}

TeamDescription readTeam(const ServerObject& source, Team side) {
    TeamDescription team;
    // The player's team gets 1 to 8, the other 9 to 16. Stopping at the end keeps a longer deck
    // from running into the other team's numbers or those of the captains.
    FighterId id = side == Team::Own ? 1 : 1 + TEAM_SIZE;
    const FighterId end = id + TEAM_SIZE;
    for (const yajl_val member : source.items("deck_characters")) {
        if (id == end) {
            break;
        }
        if (YAJL_IS_OBJECT(member)) {
            FighterDescription fighter = readFighter(member, id, side);
            // Only positions above 5 mean a reserve; 0 and negative ones count as the field and
            // start in the corner.
            auto& group =
                fighter.position > static_cast<int>(kFieldPlaces) ? team.reserves : team.field;
            group.push_back(std::move(fighter));
        }
        // An entry that is no object uses up its number as well: a fighter, a null and a fighter
        // get 1, none and 3.
        ++id;
    }
    fillField(team, side);
    const yajl_val captain = source.member("user_pirates_gp_party_leader_character");
    if (YAJL_IS_OBJECT(captain)) {
        team.captain = readFighter(captain, CAPTAINS[side], side);
    }
    team.nickname = source.text("nickname");
    team.achievement = source.text("achievement");
    team.startRanking = low32(source.integer("battle_start_ranking"));
    // A former strength of 0 never counts as a change. With 900 before and 950 now there is one.
    const int64_t strengthBefore = source.integer("before_battle_strength");
    team.hasStrengthChanged =
        strengthBefore != 0 && strengthBefore != source.integer("battle_strength");
    return team;
}

void readField(StageDescription& stage, const JsonTree& positions) {
    for (const yajl_val point : ServerObject(positions).items("fields_point")) {
        const ServerObject source(point);
        // Clamped instead of cut to 32 bits, because 4'294'967'297 would otherwise become 1 and
        // lie on the grid. The lower limit 0 is off the grid, as cells count from 1.
        const Cell cell{within(source.integer("x"), 0, INT_MAX),
                        within(source.integer("y"), 0, INT_MAX)};
        // The bitset throws for an index beyond its size, so points outside are skipped.
        if (cell.isOnGrid()) {
            stage.cells.set(indexOf(cell));
        }
    }
}

void setBuiltInPictures(StageDescription& stage) {
    stage.background = "zurovez_eraro_cpu_far_01.ssd";
    stage.distantView = "zurovez_eraro_cpu_middle_01.ssd";
    stage.foreground = "zurovez_eraro_cpu_near_01.ssd";
    stage.screenEffect = "zurovez_eraro_cpu_screen_01.ssd";
    stage.music = "bgm_zurovez_eraro_single_match_normal.ogg";
    stage.lastMusic = "bgm_zurovez_eraro_single_match_remaining_30.ogg";
}

StageDescription readStage(const ServerObject& source, FightType battleType) {
    StageDescription stage;
    // The rule, the effects and the positions are JSON texts within strings of the stage, so each
    // is parsed into a tree of its own.
    const JsonTree rule(source.text("rule_json"));
    Quest::Arguments numbers;
    numbers.read(rule);
    stage.rule = low32(ServerObject(rule).integer("rule_type"));
    stage.ruleText = ServerObject(rule).text("description");
    // The limit is an hour at most: 3600 seconds of 40 ticks are 144'000. The warning below has no
    // such cap.
    stage.limitTicks =
        std::min(ticksOf(numbers, "limit_time"), kMostLimitSeconds * TICKS_PER_SECOND);
    stage.warningTicks = ticksOf(numbers, "trigger_time");
    stage.targetNumber = wholeNumber(numbers, "target_num");

    const JsonTree effects(source.text("effects_json"));
    stage.effectText = ServerObject(effects).text("description");
    stage.warningText = ServerObject(effects).text("remaining_description");
    stage.effects = readEffects(ServerObject(effects).member("data"));

    if (hasOwnField(battleType)) {
        stage.number = low32(source.integer("stage_num"));
        stage.background = source.text("background_ssd_file_name");
        stage.distantView = source.text("distant_view_ssd_file_name");
        stage.foreground = source.text("foreground_ssd_file_name");
        stage.screenEffect = source.text("screen_effect_ssd_file_name");
        stage.music = source.text("battle_bgm_file_name");
        stage.lastMusic = source.text("battle_remaining_time_bgm_file_name");
        readField(stage, JsonTree(source.text("position_json")));
    }
    // The background decides for all six: without it the other pictures and both pieces of music
    // are replaced too, even if the stage names them.
    if (stage.background.empty()) {
        setBuiltInPictures(stage);
    }
    // No usable point means the whole grid. This has to come before the starts are added, or the
    // set would never be empty and only those ten cells would exist.
    if (stage.cells.none()) {
        stage.cells.set();
    }
    // Fighters must have ground under them at the start, also where the stage's points leave these
    // cells out.
    for (const Team team : kTeams) {
        for (const Cell& cell : kStarts[team]) {
            stage.cells.set(indexOf(cell));
        }
    }
    return stage;
}

// The order of the keys decides when there are several. A key that holds something other than an
// object is passed over.
yajl_val stageOf(const ServerObject& source) {
    for (const char* const key :
         {"zurovez_eraro_stage", "zurovez_eraro_gp", "assault_rumble_event"}) {
        const yajl_val stage = source.member(key);
        if (YAJL_IS_OBJECT(stage)) {
            return stage;
        }
    }
    return nullptr;
}

}  // namespace

size_t indexOf(const Cell& cell) {
    // Column by column: {6, 2} is 5 * 6 + 1 = 31, and the last cell {14, 6} is 83 of 84. The cell
    // must be on the grid, since a column of 0 would give a huge index.
    return (cell.column - 1) * ROWS + (cell.row - 1);
}

std::optional<FightDescription> FightDescription::read(const std::string& text) {
    const JsonTree tree(text);
    const ServerObject source(tree);
    const yajl_val stage = stageOf(source);
    // The starting time is required because it seeds the fight's chances.
    if (!stage || !YAJL_IS_OBJECT(source.member("ally")) ||
        !YAJL_IS_OBJECT(source.member("enemy")) || !YAJL_IS_INTEGER(source.member("started_at"))) {
        return std::nullopt;
    }
    FightDescription fight;
    fight.battleId = source.integer("user_zurovez_eraro_battle_id");
    fight.battleType = readFightType(source.integer("battle_type"));
    // Only the low 32 bits are kept, so a time of 4'294'967'296 also ends as 0 and takes the
    // substitute.
    fight.seed = static_cast<uint32_t>(source.integer("started_at"));
    fight.seed = fight.seed == 0 ? kUnsetSeed : fight.seed;
    fight.stage = readStage(ServerObject(stage), fight.battleType);
    fight.teams.own = readTeam(source.object("ally"), Team::Own);
    fight.teams.other = readTeam(source.object("enemy"), Team::Other);
    const ServerObject logs = source.object("burst_gauge_json");
    for (const auto& [team, key] : {std::pair(Team::Own, "ally_leader_battle_log"),
                                    std::pair(Team::Other, "enemy_leader_battle_log")}) {
        const yajl_val log = logs.member(key);
        if (YAJL_IS_OBJECT(log)) {
            // The log is created only here, so a captain without one has nothing rather than an
            // empty log.
            fight.teams[team].captainLog.emplace().readCaptains(log);
        }
    }
    return fight;
}

}  // namespace arenafight
