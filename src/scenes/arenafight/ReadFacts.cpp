/*
 * Collects what a fight needs to know of its fighters from loaded animations and character data.
 * readFacts walks the teams through eachFighter, and factsOf fills one entry for each fighter: the
 * length of the attack animation, the hit marks of the combo, the group and the number of attack
 * voices. An animation that can't be loaded counts as having no frames, and a character without
 * data keeps the defaults.
 */
#include "scenes/arenafight/ReadFacts.h"

#include <string_view>

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterGroups.h"
#include "data/character/CharacterVoices.h"
#include "framework/core/TextFormat.h"
#include "framework/ui/animation/LTSSBinaryLoader.h"
#include "scenes/arenafight/FigureFiles.h"

namespace arenafight {
namespace {

int framesOf(const std::string& file) {
    const auto loader = file.empty() ? nullptr : LTSSBinaryLoader::loadFromFile(file);
    return loader ? static_cast<int>(loader->getSSData()->frames.size()) : 0;
}

// A frame counts from 0 and is listed once for each part whose user data begins with "hit", so two
// such parts in frame 7 hand 7 to readMarks twice.
std::vector<int> marksOf(const FighterDescription& fighter) {
    constexpr std::string_view kHit = "hit";
    const auto loader = LTSSBinaryLoader::loadFromFile(
        formatText("hit_tag_%d_%s.ssd", fighter.combo, fighter.tapDifficulty));
    std::vector<int> frames;
    if (loader) {
        const std::vector<LTSSFrameData>& all = loader->getSSData()->frames;
        for (size_t i = 0; i < all.size(); ++i) {
            for (const LTSSPartFrameData& part : all[i].parts) {
                if (part.userData && part.userData->starts_with(kHit)) {
                    frames.push_back(static_cast<int>(i));
                }
            }
        }
    }
    return readMarks(std::move(frames));
}

FighterFacts factsOf(const FighterDescription& fighter, Team team) {
    FighterFacts facts;
    facts.attackTicks = framesOf(figureFile(fighter, Picture::Attack, team == Team::Other).name);
    facts.marks = marksOf(fighter);
    if (const auto character =
            CharacterDataFactory::createCharacterDataFromMasterData(fighter.characterId)) {
        facts.groupId = character->groupId;
        // Without a form prefix the voices are asked for with -1, whatever number the form holds.
        const int form = fighter.formPrefix.empty() ? -1 : fighter.form;
        facts.attackVoices =
            static_cast<int>(CharacterVoices(*character).getArenaAttackVoices(form).size());
    }
    return facts;
}

template <class Work>
void eachFighter(const FightDescription& description, Work&& work) {
    for (const Team team : kTeams) {
        const TeamDescription& members = description.teams[team];
        for (const auto* const group : {&members.field, &members.reserves}) {
            for (const FighterDescription& fighter : *group) {
                work(fighter, team);
            }
        }
        if (members.captain) {
            work(*members.captain, team);
        }
    }
}

}  // namespace

FightFacts readFacts(const FightDescription& description) {
    FightFacts facts;
    eachFighter(description, [&facts](const FighterDescription& fighter, Team team) {
        // The id picks the entry, so a later fighter with the same id would overwrite an earlier
        // one.
        facts.fighters[static_cast<size_t>(fighter.id)] = factsOf(fighter, team);
    });
    facts.sameGroups = CharacterGroups::getIdenticalPairs();
    return facts;
}

}  // namespace arenafight
