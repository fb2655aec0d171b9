/*
 * Plays a dark film with a cannon film over it, while one film per target comes up in its own row.
 * init builds everything first: the targets' films wait in m_waiting, stopped and hidden, and
 * marks in the cannon film make showNext reveal them one after another. The end of the dark film,
 * not that of the cannon, takes the node away and calls the caller back.
 */
#include "scenes/boardgame/BoardArtillery.h"

#include <algorithm>
#include <cstdlib>

#include "framework/core/TextFormat.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/util/ScreenGeometry.h"

namespace {

constexpr int kMarks = 4;

// The number in the file name of the card's text also names the picture of what is fired.
int numberOf(const std::string& picture) {
    // Five digits and the four characters of ".png": a name ending in "00012.png" gives 12, as
    // atoi stops at the dot. A shorter name gives 0.
    constexpr size_t kNumberAndType = 9;
    return picture.size() < kNumberAndType
               ? 0
               : std::atoi(picture.c_str() + picture.size() - kNumberAndType);
}

}  // namespace

BoardArtillery* BoardArtillery::create(const CardNumbers& card, const std::vector<Target>& targets,
                                       std::function<void()> done) {
    return engine::make<BoardArtillery>(card, targets, std::move(done));
}

bool BoardArtillery::init(const CardNumbers& card, const std::vector<Target>& targets,
                          std::function<void()> done) {
    constexpr engine::Point kCannon{0, -15};
    setPosition(UtilityForKorvel::getGameWindowCenter());
    RZSSPlayer* const night = RZSSPlayer::create("mapgame_cardaction_artillery_black.ssd", 1);
    if (night) {
        addChild(night);
    }
    // This has to come before the marks are set below, because a missing mark calls showNext at
    // once and it looks in m_waiting.
    std::ranges::for_each(targets, [this](const Target& target) { addTarget(target); });
    const auto beaten = std::ranges::count(targets, true, &Target::isBeaten);
    RZSSPlayer* const cannon = RZSSPlayer::create(
        "mapgame_cardaction_artillery.ssd", 1,
        {{"mapgame_cardaction_artillery_item_dummy.png",
          formatText("mapgame_cardaction_artillery_item_%02d.png",
                     numberOf(card.descriptionPicture))},
         {"mapgame_cardaction_artillery_num_dummy.png",
          formatText("mapgame_cardaction_artillery_num_%02d.png", static_cast<int>(beaten))}});
    if (cannon) {
        cannon->setPosition(kCannon);
        addChild(cannon);
    }
    // Each mark brings up one target. If the cannon film or a mark in it is missing, the target is
    // shown immediately instead of staying hidden.
    for (int i = 1; i <= kMarks; ++i) {
        const std::string mark = formatText("cutin_in_%02d", i);
        if (cannon && cannon->getFrameNoOfTag(mark) >= 0) {
            cannon->setCallbackWithTag(mark, [this](Node*) { showNext(); });
        } else {
            showNext();
        }
    }
    playToEnd(night, [this, done = std::move(done)](Node*) {
        // Leaving the parent may drop the last reference to this node, so it is held until done
        // has returned.
        const engine::Ref<Node> kept(this);
        removeFromParent();
        done();
    });
    return true;
}

void BoardArtillery::addTarget(const Target& target) {
    constexpr float kRow = 85;
    RZSSPlayer* const player =
        RZSSPlayer::create(target.isBeaten ? "mapgame_cardaction_artillery_cutin_success_01.ssd"
                                           : "mapgame_cardaction_artillery_cutin_fail_01.ssd",
                           1,
                           {{"mapgame_cardaction_artillery_cutin_01_dummy.png",
                             formatText("character_%04lld_r.png", target.characterId)}});
    if (player) {
        player->stop();
        player->setVisible(false);
        // The row follows from the films already waiting: the first stands at 85, the second at 0,
        // the third at -85. A film that couldn't be created takes no row.
        player->setPosition({0, kRow - kRow * static_cast<float>(m_waiting.size())});
        addChild(player, 1);
        m_waiting.push_back(player);
    }
}

void BoardArtillery::showNext() {
    // Visibility doubles as the record of what has been shown, so targets appear in the order they
    // were added, and a call with none left does nothing.
    const auto next = std::ranges::find_if_not(m_waiting, &RZSSPlayer::isVisible);
    if (next != m_waiting.end()) {
        (*next)->setVisible(true);
        (*next)->play();
    }
}
