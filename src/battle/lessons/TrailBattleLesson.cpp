/*
 * Gives one explanation in a trail battle, once its wave has come and the enemies have had their
 * turn before the player's first. tick() waits for that moment, has explain() choose the steps by
 * the battle's number, and hands them to the lesson display. On the way the skills of the members
 * concerned are made ready in the battle itself, so explain() changes the fight and isn't a mere
 * lookup. Members are found by their place among the allies; where one is missing, his words
 * appear without a face.
 */
#include "battle/lessons/TrailBattleLesson.h"

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/SideStates.h"
#include "text/trail_tutorial.h"
#include "ui/layout/trail_top.h"
#include "ui/tutorial/Lesson.h"

using namespace rzresource::trail_tutorial;
using Side = FaceBalloon::Side;

namespace Quest {
namespace {

LessonWords plain(const rzresource::TutorialPopupResource& words) {
    return LessonWords(words, rzlayout::trail_top::TUTORIAL_BALLOON_TEXT);
}

}  // namespace

// It is about what the boss has done before the player may act.
void TrailBattleLesson::tick() {
    const Progress& progress = m_run.battle->progress;
    // Waves count from 0, so battle 2 speaks in wave 1, before any turn of that wave has been
    // counted.
    if (m_hasSpoken || progress.wave != m_number - 1 || progress.waveTurns != 0 ||
        m_run.logic->state() != DirectorState::EnemyTurnEnd) {
        return;
    }
    // From here on tick() does nothing more, so the skills are charged and the lesson is shown
    // just once.
    m_hasSpoken = true;
    Steps steps = explain();
    for (LessonStep& step : steps) {
        step.mask = nullptr;
    }
    m_lesson = Lesson::show(m_screen, std::move(steps));
}

TrailBattleLesson::Steps TrailBattleLesson::explain() {
    switch (m_number) {
    case 1: return explainBoundCaptain();
    case 2: return explainArmour();
    case 3: return explainWholeCrew();
    default: return {};
    }
}

TrailBattleLesson::Steps TrailBattleLesson::explainBoundCaptain() {
    charge({Ysolde});
    const LessonWords captain = say(Oskarin, Side::Left, QUEST_1_MESSAGE_1);
    // The captain's words are repeated in the second step, so that they stay beside the answer.
    return {{.words = {captain}},
            {.words = {captain, say(Ysolde, Side::Right, QUEST_1_MESSAGE_2)}},
            {.words = {plain(QUEST_1_MESSAGE_3)}}};
}

TrailBattleLesson::Steps TrailBattleLesson::explainArmour() {
    charge({Ysolde, Dorrit});
    const LessonWords captain = say(Oskarin, Side::Left, QUEST_2_MESSAGE_1);
    Steps steps{{.words = {captain}},
                {.words = {captain, say(Dorrit, Side::Right, QUEST_2_MESSAGE_2)}},
                {.words = {plain(QUEST_2_MESSAGE_3)}},
                {.words = {plain(QUEST_2_MESSAGE_4)}}};
    // Looked up once, so the film keeps this place through the four steps. Without a sign on the
    // screen they go without a film.
    if (const auto sign = findArmourSign()) {
        for (LessonStep& step : steps) {
            step.film = LessonFilm{
                .file = "quest_gimmick_attention.ssd", .place = *sign, .isEndless = true};
        }
    }
    return steps;
}

TrailBattleLesson::Steps TrailBattleLesson::explainWholeCrew() {
    constexpr engine::Size kWide{240, 80};
    charge({Oskarin, Pellam, Dorrit, Keshet, Ysolde, Brennar});
    const LessonWords captain = say(Oskarin, Side::Left, QUEST_3_MESSAGE_1);
    LessonWords last = plain(QUEST_3_MESSAGE_6);
    last.size = kWide;
    return {{.words = {captain}},
            {.words = {captain, say(Pellam, Side::Right, QUEST_3_MESSAGE_2),
                       say(Brennar, Side::Right, QUEST_3_MESSAGE_3)}},
            {.words = {say(Keshet, Side::Left, QUEST_3_MESSAGE_4)}},
            {.words = {plain(QUEST_3_MESSAGE_5)}},
            {.words = {last}}};
}

LessonWords TrailBattleLesson::say(Member who, Side side,
                                   const rzresource::TutorialPopupResource& words) const {
    const Actor* const speaker = find(who);
    return speaker ? LessonWords::byFace(speaker->parameter.characterId, side, words)
                   : plain(words);
}

// The server names them in this order.
Actor* TrailBattleLesson::find(Member who) const {
    int place = 0;
    // The count goes up with each ally asked, so a member's value is his index: Keshet, 3, is the
    // fourth ally. This relies on the allies being asked in order. Null when the crew is too
    // short.
    return m_run.battle->field.allies.find([&place, who](const Actor&) { return place++ == who; });
}

void TrailBattleLesson::charge(std::initializer_list<Member> members) const {
    for (const Member each : members) {
        if (Actor* const ally = find(each)) {
            ally->skill.remainingTurns = 0;
        }
    }
}

std::optional<engine::Point> TrailBattleLesson::findArmourSign() const {
    constexpr auto kArmour = static_cast<StateKind>(13);
    for (const SideStates* const states : m_run.elements->all<SideStates>()) {
        if (const engine::Node* const sign = states->findSign(kArmour)) {
            const engine::Size& size = sign->getContentSize();
            // The sign's middle, turned from its own coordinates into those of the world.
            return sign->convertToWorldSpace({size.width / 2, size.height / 2});
        }
    }
    return std::nullopt;
}

}  // namespace Quest
