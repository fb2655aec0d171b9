/*
 * Plays one cut-in film with a character's face and words, then removes itself and reports the
 * end. The node lives as long as the film: play() adds it to the parent, init() starts the film,
 * and update() drives the words in each frame.
 */
#include "scenes/boardgame/BoardSpeech.h"

#include "framework/core/TextFormat.h"
#include "ui/util/ScreenGeometry.h"

void BoardSpeech::play(engine::Node* parent, int64_t characterId, const std::string& words,
                       const std::function<void()>& done) {
    constexpr int kAboveAll = 1000;
    // Without words no node is made, and done() runs before play() returns.
    if (words.empty()) {
        done();
        return;
    }
    parent->addChild(engine::make<BoardSpeech>(characterId, words, done), kAboveAll);
}

bool BoardSpeech::init(int64_t characterId, const std::string& words,
                       const std::function<void()>& done) {
    // A line break anywhere in the words picks the film for two lines; the text is handed over
    // whole, not split here.
    const Quest::CutInLook look{.file = words.find('\n') == std::string::npos
                                            ? "quest_combination_cutin_01_reverse_uno.ssd"
                                            : "quest_combination_cutin_01_reverse_2line_uno.ssd",
                                .words = {{.text = words}}};
    RZSSPlayer* const film =
        RZSSPlayer::create(look.file, 1,
                           {{"quest_combination_cutin_dummy_0001.png",
                             formatText("character_%04lld_r.png", characterId)}});
    if (film) {
        film->setPosition(UtilityForKorvel::getGameWindowCenter());
        addChild(film);
        // Updates are scheduled once m_parts has its value, since update() uses it unchecked.
        m_parts.emplace(*film, look);
        scheduleUpdate();
    }
    playToEnd(film, [this, done](engine::Node*) {
        // Removal from the parent may drop the last reference, so this one keeps the node and its
        // film until done() has returned.
        const engine::Ref<Node> kept(this);
        removeFromParent();
        done();
    });
    return true;
}

void BoardSpeech::update(float) {
    m_parts->tick();
}
