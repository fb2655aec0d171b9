/*
 * Plays the explanations that belong to the crew editor, by themselves on a first visit or when
 * asked for. kGuides lists the first-visit ones in order, and showFrom() walks the table: it shows
 * the next one that is due and hands it a callback that continues behind it. The helpers above the
 * table put pictures, talks or animations over the editor and pass that callback on. Help on
 * request uses the same helpers with a callback that does nothing, and leaves the flags alone.
 */
#include "scenes/deck/QuestCrewGuides.h"

#include "data/boardgame/MapGameEventDataManager.h"
#include "data/deck/DeckDraft.h"
#include "data/deck/DeckManager.h"
#include "data/quest/QuestDataManager.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/ShownFlags.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/deck/CrewMember.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/map/QuestInformationLayer.h"
#include "sound/SoundManager.h"
#include "text/areamap.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/TapTalk.h"
#include "ui/layout/common.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/RZHelpPopup.h"
#include "ui/widgets/RZTouchStopLayer.h"

using Next = std::function<void()>;

namespace {

// Compares addresses, so a visit must point to the very object that QuestCrews::kind() returns; an
// equal copy wouldn't match.
bool isKind(const CrewEditor& editor, DECK_TYPE type) {
    return editor.getVisit().kind == &QuestCrews::kind(type);
}

bool isOnBoard(const CrewEditor& editor) {
    return editor.getVisit().header == HEADER_MAP_GAME;
}

void showPictures(CrewEditor& editor, const std::vector<std::string>& pictures, Next next) {
    constexpr int kHeight = 240;
    showHelpPictures(editor, pictures, kHeight, std::move(next));
}

void talk(CrewEditor& editor, const char* animation, bool isDark, Next next,
          const TapTalk::Extras& extras = {}) {
    RZTouchStopLayer* shield =
        isDark ? RZTouchStopLayer::createBlackTouchStopLayer(TouchPriority::POPUP)
               : RZTouchStopLayer::createTouchStopLayer(TouchPriority::POPUP);
    // The reference keeps the shield, and with it the talk that is given this callback, alive past
    // removeFromParent(), so that next() can still be called.
    const engine::Ref<RZTouchStopLayer> kept = shield;
    const auto end = [kept, next = std::move(next)] {
        kept->removeFromParent();
        next();
    };
    shield->addChild(TapTalk::create(animation, end, extras));
    editor.popups().add(shield);
}

// ---- supporters ---------------------------------------------------------------------------------

bool haveSupporters() {
    return UserDataManager::getInstance().isAvailableSupportCharacter();
}

void talkOfSupporters(CrewEditor& editor, Next next) {
    // Runs when the talk has ended. A player without supporters gets only the talk and goes
    // straight on to the next guide; the help pages are for those who have them.
    const auto explain = [&editor, next = std::move(next)] {
        if (!haveSupporters()) {
            next();
            return;
        }
        const auto close = editor.popups().closing(next);
        editor.popups().show(
            RZHelpPopup::create({.pages = {"support_help_01.png", "support_help_02.png",
                                           "support_help_03.png", "support_help_04.png"},
                                 .touchPriority = ScreenPopups::BUTTON_PRIORITY},
                                close),
            close);
    };
    talk(editor,
         haveSupporters() ? "support_tutorial_tullo_talk_ok_anim.ssd"
                          : "support_tutorial_tullo_talk_ng_anim.ssd",
         true, explain);
}

// The supporters' places open one by one, before supporters are explained.
void openSupporters(CrewEditor& editor, Next next) {
    constexpr float kSeconds = 1.5f;
    // Swallows touches while the locks open, so the player can't change the crew underneath.
    RZTouchStopLayer* shield = RZTouchStopLayer::createTouchStopLayer(TouchPriority::POPUP);
    const auto draft = editor.getVisit().kind->open(editor.getVisit(), editor.getPage());
    // The cast isn't checked: the visit's kind must open a DeckDraft, or this reads a wrong
    // object.
    const Deck& crew = static_cast<const DeckDraft&>(*draft).getDeck();
    for (int slot = 0; slot < crew.getSlotCount(); ++slot) {
        // A lock is shown only where a character stands, as the supporter's place belongs to him.
        // Empty slots are passed over.
        RZSSPlayer* lock = crew.getCharacterData(slot)
                               ? RZSSPlayer::create("support_tutorial_lock_release_anim.ssd", 1)
                               : nullptr;
        if (lock) {
            lock->setPosition(
                CrewMember::getSupporterPlace(crew.getFormat(), slot).getCenterPoint());
            lock->play();
            shield->addChild(lock);
        }
    }
    editor.popups().add(shield);
    // The wait is the same 1.5 seconds for any number of locks, even none, and doesn't depend on
    // the end of the animations.
    after(shield, kSeconds, [&editor, next = std::move(next), kept = engine::Ref(shield)] {
        kept->removeFromParent();
        talkOfSupporters(editor, next);
    });
}

// ---- the first visit ----------------------------------------------------------------------------

struct Guide {
    bool (*isDue)(const CrewEditor& editor);
    void (*setShown)();
    void (*show)(CrewEditor& editor, Next next);
};

// The order here is the order in which the player sees them. A new guide needs a flag of its own
// that setShown() sets and isDue() reads, or it returns on each visit.
const Guide kGuides[] = {
    {[](const CrewEditor&) { return !ShownFlags::isShowedDeckEditHelp(); },
     [] { ShownFlags::updateShowedDeckEditHelpFlag(); },
     [](CrewEditor& editor, Next next) {
         showPictures(editor, {"deckmemo_deckedit_help_02.png"}, std::move(next));
     }},
    {[](const CrewEditor&) { return !ShownFlags::isShowedDeckEditLogHelp(); },
     [] { ShownFlags::updateShowedDeckEditLogHelpFlag(); },
     [](CrewEditor& editor, Next next) {
         showPictures(editor, {"deckmemo_help_01.png", "deckmemo_help_02.png"}, std::move(next));
     }},
    {[](const CrewEditor&) { return haveSupporters() && !ShownFlags::isShowedSupportOKTutorial(); },
     [] { ShownFlags::updateShowedSupportOKTutorial(); }, openSupporters},
    {[](const CrewEditor& editor) {
         return isOnBoard(editor) && isKind(editor, DECK_TYPE_NORMAL) &&
                !ShownFlags::isShowedMapGameDeckTutorial();
     },
     [] { ShownFlags::updateContinuedMapGameDeckTutorial(); },
     [](CrewEditor& editor, Next) {
         // The lesson goes on over the board's own crews, to which the player is led.
         talk(editor, "mapgame_tutorial_0005_anim.ssd", false,
              [&editor] { QuestCrews::showOtherKind(editor); },
              {.button = rzlayout::common::TITLE_FUNCTION_BUTTON.getRect()});
     }},
    {[](const CrewEditor& editor) {
         // Depends on the flag left by the guide before it. Without that first half the player
         // isn't shown this one.
         return isKind(editor, DECK_TYPE_MAP_GAME) &&
                ShownFlags::needContinuedMapGameDeckTutorial();
     },
     [] {
         // Closes the lesson: the first flag is cleared so that this half isn't due again, the
         // second one stops the first half.
         ShownFlags::updateContinuedMapGameDeckTutorial(false);
         ShownFlags::updateShowedMapGameDeckTutorial();
     },
     [](CrewEditor& editor, Next next) {
         talk(editor, "mapgame_tutorial_0006_anim.ssd", false, std::move(next));
     }},
    {[](const CrewEditor& editor) {
         return isKind(editor, DECK_TYPE_VINCLA) && !ShownFlags::isShowedVinclaDeckEditTutorial();
     },
     [] { ShownFlags::updateShowedVinclaDeckEditTutorial(); },
     [](CrewEditor& editor, Next next) {
         talk(editor, "vinclabattle_deckedit_navi.ssd", false, std::move(next),
              {.arrow = "vinclabattle_deckedit_navi_arrow.ssd"});
     }},
};

void showFrom(CrewEditor& editor, size_t index) {
    // Each guide is asked only when its turn comes, so it sees what the earlier ones have changed.
    // If just guides 0 and 2 are due, 0 is shown, its callback starts at 1, which is skipped, and
    // 2 follows.
    while (index < std::size(kGuides) && !kGuides[index].isDue(editor)) {
        ++index;
    }
    if (index < std::size(kGuides)) {
        // Marked before it is shown, so a guide that is cut short doesn't come back on the next
        // visit.
        kGuides[index].setShown();
        kGuides[index].show(editor, [&editor, index] { showFrom(editor, index + 1); });
    }
}

// As long as the player hasn't chosen a boss, another one of the kind may await him.
std::string noteOn(const CrewEditor& editor, const CrewBoss& boss) {
    namespace text = rzresource::areamap;
    if (!isKind(editor, DECK_TYPE_VINCLA)) {
        return MapGameEventDataManager::getInstance().isLeagueChosen()
                   ? ""
                   : text::INFORMATION_GUIDE_STORM_REACH_ATTENTION.get();
    }
    const auto& quest = editor.getVisit().quest;
    // A waiting quest of the type Normal doesn't count as a chosen boss. So an ordinary boss gets
    // the note with such a quest or with none, while a SuperBoss never does.
    const bool isChosen = quest && quest->raid.questType != Quest::RaidQuest::Type::Normal;
    return isChosen || boss.kind == CrewBoss::SuperBoss
               ? ""
               : text::INFORMATION_GUIDE_VINCLA_ATTENTION.get();
}

}  // namespace

void QuestCrewGuides::begin(CrewEditor& editor) {
    // During the tutorial no flag is touched, so the guides are still due on the first visit after
    // it.
    if (!TutorialProgress::isInTutorial()) {
        showFrom(editor, 0);
    }
}

void QuestCrewGuides::showHelp(CrewEditor& editor) {
    // The same picture as in the first guide, but it can be opened any number of times.
    showPictures(editor, {"deckmemo_deckedit_help_02.png"}, [] {});
}

void QuestCrewGuides::showSupporters(CrewEditor& editor) {
    SoundManager::playTapSE();
    talkOfSupporters(editor, [] {});
}

void QuestCrewGuides::showBoss(CrewEditor& editor, const CrewBoss& boss) {
    // Any kind but DECK_TYPE_VINCLA is looked up in the board's area, so a new kind with bosses
    // elsewhere needs its own case here.
    const int areaId = isKind(editor, DECK_TYPE_VINCLA) ? MstAreaModel::VINCLA_BATTLE_AREA_ID
                                                        : MstAreaModel::MAPGAME_QUEST_AREA_ID;
    SoundManager::playTapSE();
    QuestInformationLayer* const guide = QuestInformationLayer::create(
        editor, QuestDataManager::getQuestInfo(areaId, boss.questId), [] {}, TouchPriority::POPUP);
    guide->setNote(noteOn(editor, boss));
    editor.popups().add(guide);
}
