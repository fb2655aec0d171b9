/*
 * Shows what the map itself does to the battle. The add and show functions read the quest's data
 * or the party's status and add elements where there is something to show. MapStrike is a single
 * event that holds up the turn's damage and throws the struck actors back, while MapWeather and
 * the lasting effects go on beside the battle. Shaking and animation are separate flags, so either
 * can occur alone.
 */
#include "battle/effects/MapEffects.h"

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/LastingEffect.h"
#include "battle/elements/Scenery.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/rules/QuestEffects.h"
#include "battle/rules/TurnEndHarm.h"
#include "battle/run/BattleRun.h"
#include "framework/core/FileName.h"
#include "ui/elements/Parts.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

constexpr engine::Point kMapPlace{0, 170};
constexpr auto kDepth = FieldDepth::TurnEndDamage + 1;
enum MapLook { SHAKE = 1, ANIMATION = 2 };

// An empty name stands for "nothing to see": the flag is missing or the file name was refused.
// Shaking doesn't depend on it.
std::string fileOf(const MapEffectPart& part) {
    return (part.effectFlags & ANIMATION) != 0 && isSafeFileName(part.ssdFileName)
               ? part.ssdFileName
               : std::string();
}

// It may shake the field longer than it is seen, or without being seen at all.
class MapStrike : public Effect {
public:
    MapStrike(BattleRun& run, const MapEffectPart& part)
        : Effect(run, fileOf(part), kMapPlace, kDepth) {
        hold(Wait::TurnDamage);
        if ((part.effectFlags & SHAKE) != 0) {
            m_shake.start(&run.elements->fieldLayer(), shakeOf(part.shake, false));
        }
        // The last row first.
        constexpr int kRows = 3;
        // The rows 0, 1, 2 of the loop throw back the rows 2, 1, 0 of the party. The mark after
        // them, number 3, shakes the whole screen.
        for (int row = 0; row < kRows; ++row) {
            onEachMark(
                "knockback", [this, row] { throwBack(kRows - 1 - row); }, row);
        }
        onEachMark(
            "knockback", [&run] { run.elements->shakeScreen(ScreenShake::Fall); }, kRows);
    }

    void tick() override {
        m_shake.tick();
        Effect::tick();
    }

protected:
    // Without the second condition the element could end with its animation and cut a longer shake
    // short.
    bool isOver() const override { return Effect::isOver() && !m_shake.isRunning(); }

private:
    void throwBack(int row) {
        for (const Team team : {Team::Allies, Team::Enemies}) {
            if (!isStruckByMap(*m_run.battle, team)) {
                continue;
            }
            const int map = m_run.battle->quest.mapEffect.mapType;
            m_run.battle->field.party(team).each([&](const Actor& actor) {
                CharacterScElm* const character = m_run.elements->character(actor);
                // A sample harm of 1000 tells whether the actor resists the map entirely; if
                // nothing is left of it, he isn't thrown back.
                const bool isHurt = resisted(actor, map, 1000) != 0;
                // Slots 2 and 5 both belong to row 2, since the row is the remainder of the slot
                // by 3.
                if (actor.slotIndex % 3 == row && actor.isStanding() && character && isHurt) {
                    character->order(orders::KnockBack{nullptr, DamageKind::Map});
                }
            });
        }
    }

    ShakeNode m_shake;
};

}  // namespace

MapWeather::MapWeather(BattleRun& run) : BaseScreenElement(run) {
    const MapLoopEffect& loop = run.battle->quest.mapEffect.loop;
    place(engine::Node::create(), kDepth);
    // Without a file m_player stays null, and tick() then merely moves the shake.
    if (const std::string file = fileOf(loop); !file.empty()) {
        m_player = addAnimation(*m_node, file, 0, kMapPlace, 0);
    }
    if ((loop.effectFlags & SHAKE) != 0) {
        m_shake.start(&run.elements->fieldLayer(), shakeOf(loop.shake, true));
    }
}

void MapWeather::tick() {
    if (m_player) {
        m_player->next();
    }
    // Asked anew at each tick, so the shaking rests once the party has acted and resumes when that
    // no longer holds.
    m_run.battle->taps.hasPartyActed() ? m_shake.suspend() : m_shake.resume();
    m_shake.tick();
}

void addAmbience(BattleRun& run) {
    constexpr size_t kAir = 4;
    const QuestData& quest = run.battle->quest;
    const std::vector<std::string>& files = quest.background.fileList;
    if (kAir < files.size() && !files[kAir].empty() && isSafeFileName(files[kAir])) {
        // The condition is constant, so this effect doesn't end by itself.
        run.elements->add<LastingEffect>(LastingPlayer::Look{.loop = files[kAir]},
                                         FieldDepth::Ambience, [] { return true; });
    }
    if (quest.mapEffect.loop.effectFlags != 0) {
        run.elements->add<MapWeather>();
    }
}

void showMapState(BattleRun& run) {
    const std::string& file = run.battle->field.status.state(StateKind::TurnDamageMap).loopFileName;
    if (!file.empty() && isSafeFileName(file)) {
        run.elements->add<LastingEffect>(
            LastingPlayer::Look{.place = UtilityForKorvel::getGameWindowCenter(), .loop = file},
            ScreenDepth::MapLoop, [&run, file] {
                // Another one may have taken its place.
                const TeamStatus& party = run.battle->field.status;
                // The file name was captured as a copy. A reference into the status would change
                // along with the state, and this comparison could no longer notice a successor.
                return party.isInForce(StateKind::TurnDamageMap) &&
                       party.state(StateKind::TurnDamageMap).loopFileName == file;
            });
    }
}

void showMapStrike(BattleRun& run) {
    const MapTurnEffect& turn = run.battle->quest.mapEffect.turn;
    if (turn.effectFlags != 0) {
        run.elements->add<MapStrike>(turn);
    }
}

}  // namespace Quest
