/*
 * Holds back effects that a sender has put on allies, and has him apply them once their turns have
 * run down. What is pending lies in each receiver's uniqueParameter. countDownSentEffects sets
 * zemaZemaDue when the turns reach 0, and deliverSentEffects looks at that mark alone, gathers
 * what is due by sender and applies it.
 */
#include "battle/special/SentEffects.h"

#include <algorithm>
#include <string>

#include "battle/actors/Battle.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/NewState.h"
#include "battle/rules/States.h"

namespace Quest {
namespace {

// All that one sender has due. The first of those who wait says what.
struct Delivery {
    int sender = 0;
    std::vector<SkillEffect> effects;
    std::vector<const Actor*> receivers;
};

std::vector<SkillEffect> effectsFor(const CharacterUniqueParameter& own) {
    // The three lists belong together by index. The shortest sets the count, so none is read past
    // its end.
    const size_t count = std::min({own.zemaZemaCoefficients.size(), own.zemaZemaSkillTypes.size(),
                                   own.zemaZemaEffectTurns.size()});
    std::vector<SkillEffect> effects(count);
    for (size_t i = 0; i < count; ++i) {
        effects[i].type = own.zemaZemaSkillTypes[i];
        effects[i].args.set("turn", std::to_string(own.zemaZemaEffectTurns[i]));
        effects[i].args.set("coefficient", std::to_string(own.zemaZemaCoefficients[i]));
        effects[i].args.set("is_zema_zema", "1");
    }
    return effects;
}

void forget(CharacterUniqueParameter& own) {
    own.zemaZemaTurns = 0;
    own.zemaZemaCoefficients.clear();
    own.zemaZemaSkillTypes.clear();
    own.zemaZemaEffectTurns.clear();
    own.zemaZemaCaster = -1;
    own.zemaZemaDue = false;
}

}  // namespace

void countDownSentEffects(Battle& battle) {
    battle.field.allies.each([](Actor& ally) {
        CharacterUniqueParameter& own = ally.uniqueParameter;
        // With 2 turns the second call makes it due. The count stops at 0, and a mark once set
        // stays until it is delivered or forgotten.
        own.zemaZemaDue |= own.zemaZemaTurns > 0 && --own.zemaZemaTurns == 0;
    });
}

void deliverSentEffects(Battle& battle, Outcome& outcome) {
    // In the order in which the first of those who wait for each stands.
    std::vector<Delivery> deliveries;
    battle.field.allies.each([&deliveries](Actor& ally) {
        CharacterUniqueParameter& own = ally.uniqueParameter;
        if (!own.zemaZemaDue) {
            return;
        }
        // Receivers of the same sender share one delivery. Its effects are read from the first of
        // them, so they are applied once and not once for each receiver.
        auto delivery = std::ranges::find(deliveries, own.zemaZemaCaster, &Delivery::sender);
        if (delivery == deliveries.end()) {
            deliveries.push_back({own.zemaZemaCaster, effectsFor(own), {}});
            delivery = deliveries.end() - 1;
        }
        delivery->receivers.push_back(&ally);
        // Cleared before anything is applied, so that whatever the effects write into these fields
        // isn't wiped.
        forget(own);
    });
    const Together together(battle);
    for (Delivery& delivery : deliveries) {
        Actor* const sender = battle.field.allies.at(delivery.sender);
        for (SkillEffect& effect : delivery.effects) {
            effect.args.set("positions", positionsOf(delivery.receivers));
        }
        // If nobody stands at the sender's place the effects are dropped, and the receivers no
        // longer wait for them.
        if (sender) {
            applyEffects(battle, *sender, delivery.effects, outcome);
        }
    }
}

void forgetSentEffects(Battle& battle) {
    battle.field.allies.each([](Actor& ally) { forget(ally.uniqueParameter); });
}

}  // namespace Quest
