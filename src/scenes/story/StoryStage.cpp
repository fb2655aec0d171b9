/*
 * Keeps the pictures of a story in a fixed tree of nodes under the layer, and runs the effects on
 * them. Each slot has a node, made once, that carries its position, while the picture inside is
 * replaced freely and carries opacity, colour, scale and jumps; so a slide and a fade can run side
 * by side. A command's code is first resolved to a background or to slots, then the effect runs on
 * what is found there. Effects that the story may have to wait for wrap their action together with
 * the hold they are given.
 */
#include "scenes/story/StoryStage.h"

#include <algorithm>
#include <cstdlib>

#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "engine/TextureCache.h"
#include "ui/animation/RZSSMsgRectList.h"

namespace {

constexpr engine::Size SCREEN{320, 480};
constexpr engine::Point CENTER{160, 240};
constexpr engine::Color3 SILENT{128, 128, 128};
// Characters take their own time when everything fades.
constexpr float CHARACTER_FADE_SECONDS = 0.7f;
constexpr int LEFT_SIDE = 1;
constexpr float SHAKE_SECONDS = 0.02f;
constexpr int RANDOM_SHAKES = 8;

// Slots 0 to 12. The two after them belong to the windows, so loops over characters stop here.
constexpr int CHARACTERS = 13;  // slots that can hold one
constexpr int LOW_SLOT = 12;

// Depths in the layer.
constexpr int DEPTHS_OF_VIEWS[] = {1, 161};
// The depths interleave: back background 1, title 5, back row 128, front background 161, front row
// 203, and the colour at 254 covers them all.
constexpr int DEPTH_OF_TITLE = 5;
constexpr int DEPTH_OF_BACK_ROW = 128;
constexpr int DEPTH_OF_FRONT_ROW = 203;
constexpr int DEPTH_OF_COLOR = 254;

// Every other of the first twelve stands in the front row.
int depthOfSlot(int slot) {
    // Slot 3 is in front and slot 4 behind. Slot 13 is odd as well, but the first test keeps it in
    // the back row.
    return slot < LOW_SLOT && slot % 2 ? DEPTH_OF_FRONT_ROW : DEPTH_OF_BACK_ROW;
}

// The picture goes with the story; nobody else looks for it.
engine::Sprite* load(const std::string& file) {
    engine::Sprite* const sprite = engine::Sprite::create(file);
    engine::TextureCache::instance().remove(file);
    return sprite;
}

void setScale(engine::Node& node, const StoryStage::Look& look) {
    const float scale = look.scalePercent / 100.0f;
    // Sets both axes, so it has to come before the mirrored x. A flipped look of 80 percent ends
    // as -0.8 across and 0.8 upwards.
    node.setScale(scale);
    node.setScaleX(look.isFlipped ? -scale : scale);
}

// Where characters come from and go to.
float outsideOf(int side) {
    // -320 on the left; any other side gives 640.
    return side == LEFT_SIDE ? -SCREEN.width : 2 * SCREEN.width;
}

// One round of moves about the place where the node stands.
std::vector<engine::Ref<engine::IntervalAction>> shakeMoves(const engine::Point& center,
                                                            const StoryStage::Shake& shake) {
    enum { VERTICAL, HORIZONTAL, RANDOM };
    const auto anywhere = [&]() -> float {
        // From 0 up to one less than the amplitude, whatever its sign. Zero is handled apart
        // because a remainder by zero is undefined.
        return shake.amplitude ? std::rand() % std::abs(shake.amplitude) : 0;
    };
    const auto amplitude = static_cast<float>(shake.amplitude);
    std::vector<engine::Ref<engine::IntervalAction>> moves;
    const auto add = [&](const engine::Point& offset) {
        // Targets are absolute, counted from the center given, so repeated rounds don't drift
        // away. A speed of 2 makes each move last 0.04 seconds.
        moves.emplace_back(engine::MoveTo::create(shake.speed * SHAKE_SECONDS, center + offset));
    };
    if (shake.pattern == RANDOM) {
        for (int i = 0; i < RANDOM_SHAKES; ++i) {
            add({anywhere(), anywhere()});
            add({-anywhere(), -anywhere()});
        }
    } else {
        // With amplitude 5, the vertical pattern goes to 5 above the center and then to 5 below.
        // An unknown pattern has no offset, but its moves still take their time.
        const engine::Point offset = shake.pattern == VERTICAL     ? engine::Point{0, amplitude}
                                     : shake.pattern == HORIZONTAL ? engine::Point{amplitude, 0}
                                                                   : engine::Point{};
        add(offset);
        add(-offset);
    }
    return moves;
}

}  // namespace

StoryStage::StoryStage(engine::Node& layer) : m_layer(layer) {
    for (size_t i = 0; i < m_backgrounds.size(); ++i) {
        m_backgrounds[i].view = engine::Node::create();
        m_backgrounds[i].view->setPosition(CENTER);
        layer.addChild(m_backgrounds[i].view, DEPTHS_OF_VIEWS[i]);
    }
    for (int slot = 0; slot < SLOTS; ++slot) {
        m_slots[slot].node = engine::Node::create();
        // The place must be known before takePlace() puts the node there.
        m_slots[slot].place = homeOf(slot);
        layer.addChild(m_slots[slot].node, depthOfSlot(slot));
        takePlace(slot);
    }
    m_color = engine::ColorLayer::create({0, 0, 0, 0}, SCREEN);
    layer.addChild(m_color, DEPTH_OF_COLOR);
}

// Where a slot stands until a command gives it another place, and where move() brings it back to.
// Both windows start to the right of the screen, which is 320 wide.
engine::Point StoryStage::homeOf(int slot) {
    switch (slot) {
    case LOW_SLOT: return {160, 0};
    case BOTTOM_WINDOW: return {765, 120};
    case RAISED_WINDOW: return {820, 120};
    default: return CENTER;
    }
}

std::vector<int> StoryStage::slotsOf(int code) {
    if (code == CODE_ALL) {
        return {2, 3, 4, 5, 0, 1, 6, 7, 8, 9, 10, 11, 12};
    }
    const int slot = slotOf(code);
    // The code is tested again because slotOf() answers 0 for unknown codes, and 0 is also the
    // true slot of code 7. Codes 10 and 11 lead to the windows, slots 13 and 14, and so yield no
    // slot here: effects on characters pass them by.
    const bool isCharacter = code >= 3 && code <= 17 && slot < CHARACTERS;
    return isCharacter ? std::vector{slot} : std::vector<int>{};
}

int StoryStage::slotOf(int code) {
    constexpr int SLOTS_OF_CODES[] = {2, 3, 4, 5, 0, 1, 12, 13, 14, 6, 7, 8, 9, 10, 11};
    return code >= 3 && code <= 17 ? SLOTS_OF_CODES[code - 3] : 0;
}

std::vector<engine::Sprite*> StoryStage::picturesOf(int code) const {
    std::vector<engine::Sprite*> pictures;
    // CODE_ALL isn't the code of a view, so it yields the characters alone. Callers that mean the
    // backgrounds as well have to see to them themselves.
    if (const int view = viewOf(code); view >= 0) {
        pictures.push_back(m_backgrounds[view].picture);
    }
    for (const int slot : slotsOf(code)) {
        pictures.push_back(m_slots[slot].picture);
    }
    std::erase(pictures, nullptr);
    return pictures;
}

// A code names either a background or slots, so at most one of the two parts below does something.
// CODE_ALL puts the same picture into all 13 character slots.
void StoryStage::setPicture(int code, const std::string& file, const Look& look,
                            const StoryHold& hold) {
    if (file.empty()) {
        removePicture(code);
        return;
    }
    if (const int view = viewOf(code); view >= 0) {
        setBackground(view, file, look, hold);
    }
    for (const int slot : slotsOf(code)) {
        setCharacter(slot, file, look, hold);
    }
}

void StoryStage::setBackground(int view, const std::string& file, const Look& look,
                               const StoryHold& hold) {
    Background& background = m_backgrounds[view];
    if (engine::Sprite* const old = background.picture) {
        // Fades away in front of the new one.
        setScale(*background.view, look);
        background.view->reorderChild(old, 1);
        // An earlier fade in may still be running and would work against the fade out.
        old->stopAllActions();
        // From here on the stage no longer knows the old picture; the reference in the call keeps
        // it valid until it is taken out of the view. This happens even if the new picture can't
        // be loaded.
        old->runAction(engine::Sequence::create(
            {engine::FadeOut::create(look.fadeSeconds),
             engine::Call::create([kept = engine::Ref(old)] { kept->removeFromParent(); })}));
    }
    background.picture = load(file);
    if (!background.picture) {
        return;
    }
    // The back one hangs from the upper edge, the front one stands on the lower.
    const bool isFront = view == 1;
    background.picture->setAnchorPoint({0.5f, isFront ? 0.0f : 1.0f});
    background.picture->setPosition({0, isFront ? -CENTER.y : CENTER.y});
    background.view->addChild(background.picture, 0);
    // Without a fade the picture is there at once, not only when the action first runs.
    background.picture->setOpacity(look.fadeSeconds > 0 ? 0 : 255);
    background.picture->runAction(holding(engine::FadeIn::create(look.fadeSeconds), hold));
}

void StoryStage::setCharacter(int slot, const std::string& file, const Look& look,
                              const StoryHold& hold) {
    Slot& character = m_slots[slot];
    if (character.picture) {
        character.picture->removeFromParent();
    }
    character.picture = load(file);
    // balloonRect() looks up the room for text by this name.
    character.file = file;
    // Before the check for a picture, so that a slot which has been slid out or shaken is back in
    // its place in either case.
    takePlace(slot);
    if (!character.picture) {
        return;
    }
    character.picture->setAnchorPoint(character.anchor);
    setScale(*character.picture, look);
    character.node->addChild(character.picture);
    if (look.fadeSeconds > 0) {
        character.picture->setOpacity(0);
        character.picture->runAction(holding(engine::FadeIn::create(look.fadeSeconds), hold));
    }
}

void StoryStage::removePicture(int code) {
    for (engine::Sprite* const picture : picturesOf(code)) {
        picture->removeFromParent();
    }
    // The stage holds plain pointers, so they are cleared together with the removal; otherwise
    // later effects would reach pictures that may be gone.
    if (const int view = viewOf(code); view >= 0) {
        m_backgrounds[view].picture = nullptr;
    }
    for (const int slot : slotsOf(code)) {
        m_slots[slot].picture = nullptr;
    }
}

void StoryStage::setTitle(const std::string& file) {
    if (m_title) {
        m_title->removeFromParent();
    }
    m_title = load(file);
    if (m_title) {
        m_title->setAnchorPoint({0, 1});
        m_title->setPosition({0, SCREEN.height});
        m_layer.addChild(m_title, DEPTH_OF_TITLE);
    }
}

void StoryStage::setTitleVisible(bool isVisible) {
    if (m_title) {
        m_title->setOpacity(isVisible ? 255 : 0);
    }
}

// Only what can be seen goes: slots keep their place, anchor and colour for the pictures that come
// next.
void StoryStage::clear() {
    for (const int code : {CODE_BACKGROUND, CODE_FRONT_BACKGROUND, CODE_ALL}) {
        removePicture(code);
    }
    for (const Background& background : m_backgrounds) {
        // Also takes out old backgrounds that are still fading away, which removePicture() can't
        // find any more.
        background.view->removeAllChildren();
    }
    if (m_title) {
        m_title->removeFromParent();
        m_title = nullptr;
    }
    // A running fade would otherwise go on changing the opacity that is set next.
    m_color->stopAllActions();
    m_color->setOpacity(0);
}

void StoryStage::fade(int code, float seconds, uint8_t opacity, const StoryHold& hold) {
    for (engine::Sprite* const picture : picturesOf(code)) {
        picture->runAction(holding(engine::FadeTo::create(seconds, opacity), hold));
    }
    if (code == CODE_ALL) {
        // The back view exists even without a picture, so the hold lasts the full time even when
        // no character is there to fade.
        m_backgrounds[0].view->runAction(holding(engine::Delay::create(seconds), hold));
    }
}

void StoryStage::fadeIn(int code, float seconds, const StoryHold& hold) {
    for (engine::Sprite* const picture : picturesOf(code)) {
        // A picture that is already visible starts from nothing, too.
        picture->setOpacity(0);
    }
    fade(code, seconds, 255, hold);
}

void StoryStage::fadeOut(int code, float seconds, const StoryHold& hold) {
    if (code == CODE_ALL) {
        // Without a hold, as the delay below alone sets how long the command takes. With 2 seconds
        // the characters are gone after 0.7 and the hold goes on; with 0.3 it ends while they
        // still fade.
        fade(code, CHARACTER_FADE_SECONDS, 0, nullptr);
        m_backgrounds[0].view->runAction(holding(engine::Delay::create(seconds), hold));
    } else {
        fade(code, seconds, 0, hold);
    }
}

void StoryStage::tint(int code, float seconds, const engine::Color3& color, const StoryHold& hold) {
    std::vector<engine::Sprite*> pictures = picturesOf(code);
    if (code == CODE_ALL) {
        for (const Background& background : m_backgrounds) {
            if (background.picture) {
                pictures.push_back(background.picture);
            }
        }
    } else {
        for (const int slot : slotsOf(code)) {
            // Noted so that highlight() can bring the colour back after greying the slot. A tint
            // of everything isn't noted, so the next highlight() replaces it on characters.
            m_slots[slot].color = color;
        }
    }
    for (engine::Sprite* const picture : pictures) {
        picture->runAction(holding(engine::TintTo::create(seconds, color), hold));
    }
}

// Takes a slot, not a code, and doesn't check it: it has to be from 0 to 14. The factors are final
// values, not multiples of the present scale.
void StoryStage::scale(int slot, float scaleX, float scaleY, float seconds, const StoryHold& hold) {
    if (engine::Sprite* const picture = m_slots[slot].picture) {
        picture->runAction(holding(engine::ScaleTo::create(seconds, scaleX, scaleY), hold));
    }
}

void StoryStage::jump(int code, int count, float height, float seconds, const StoryHold& hold) {
    for (const int slot : slotsOf(code)) {
        if (engine::Sprite* const picture = m_slots[slot].picture) {
            // No way to go, only height: the picture lands where it started. The node isn't
            // touched, so the character can slide while it jumps.
            picture->runAction(holding(engine::JumpBy::create(seconds, {}, height, count), hold));
        }
    }
}

// Fades, tints, jumps and scaling stop halfway and stay as they are; slides and shakes run on the
// node and go on.
void StoryStage::stopPictures(int code) {
    for (const int slot : slotsOf(code)) {
        if (m_slots[slot].picture) {
            m_slots[slot].picture->stopAllActions();
        }
    }
}

void StoryStage::shake(int code, const Shake& shake, const StoryHold& hold) {
    std::vector<engine::Node*> nodes;
    if (code == CODE_BACKGROUND || code == CODE_ALL) {
        // Moving the layer shakes all that stands in it, the windows included.
        nodes.push_back(&m_layer);
    } else {
        for (const int slot : slotsOf(code)) {
            nodes.push_back(m_slots[slot].node);
        }
    }
    for (engine::Node* const node : nodes) {
        if (shake.count > 0) {
            // The center is where the node is at this moment, not the place noted for its slot.
            const auto round = engine::Sequence::create(shakeMoves(node->getPosition(), shake));
            node->runAction(holding(engine::Repeat::create(round, shake.count), hold));
        } else {
            // Goes on until it is stopped, always up and down.
            Shake endless = shake;
            endless.pattern = 0;
            node->runAction(engine::RepeatForever::create(
                engine::Sequence::create(shakeMoves(node->getPosition(), endless))));
        }
    }
}

void StoryStage::stopShake(int code) {
    if (code == CODE_BACKGROUND || code == CODE_ALL) {
        m_layer.stopAllActions();
        m_layer.setPosition({});
        // Puts the characters back as well, though their own actions aren't stopped here. The
        // windows are left where they are.
        for (int slot = 0; slot < CHARACTERS; ++slot) {
            takePlace(slot);
        }
        return;
    }
    for (const int slot : slotsOf(code)) {
        // Ends a slide or a move of this slot, too; the character then stands at its place at
        // once.
        m_slots[slot].node->stopAllActions();
        takePlace(slot);
    }
}

void StoryStage::colorIn(const engine::Color3& color, float seconds, const StoryHold& hold) {
    m_color->stopAllActions();
    m_color->setColor(color);
    // Starts fully covered and clears up. colorOut() goes the other way and leaves the screen
    // covered until colorIn() or clear().
    m_color->setOpacity(255);
    m_color->runAction(holding(engine::FadeOut::create(seconds), hold));
}

void StoryStage::colorOut(const engine::Color3& color, float seconds, const StoryHold& hold) {
    m_color->stopAllActions();
    m_color->setColor(color);
    m_color->setOpacity(0);
    m_color->runAction(holding(engine::FadeIn::create(seconds), hold));
}

void StoryStage::slideIn(int code, int side, float seconds, const StoryHold& hold) {
    for (const int slot : slotsOf(code)) {
        const Slot& character = m_slots[slot];
        character.node->stopAllActions();
        // Only x jumps outside. The way in leads to the noted place, so it also evens out a height
        // that differs from it.
        character.node->setPositionX(outsideOf(side));
        character.node->runAction(holding(engine::MoveTo::create(seconds, character.place), hold));
    }
}

void StoryStage::slideOut(int code, int side, float seconds, const StoryHold& hold) {
    for (const int slot : slotsOf(code)) {
        const Slot& character = m_slots[slot];
        character.node->stopAllActions();
        // An interrupted slide may have left the node anywhere, so the way out starts from the
        // noted x. The place itself isn't changed: slideIn() or takePlace() brings the character
        // back to it.
        character.node->setPositionX(character.place.x);
        const engine::Point outside{outsideOf(side), character.node->getPositionY()};
        character.node->runAction(holding(engine::MoveTo::create(seconds, outside), hold));
    }
}

void StoryStage::move(int slot, const engine::Point& offset, bool isHome, float seconds,
                      const StoryHold& hold) {
    Slot& character = m_slots[slot];
    // Noted at once, before the node arrives. Two moves by 50 from x 160 therefore end at 260,
    // even if the second starts during the first. With isHome the offset is ignored.
    character.place = isHome ? homeOf(slot) : character.place + offset;
    character.node->runAction(holding(engine::MoveTo::create(seconds, character.place), hold));
}

void StoryStage::setAnchor(int code, const engine::Point& anchor) {
    for (const int slot : slotsOf(code)) {
        // Kept for pictures to come, since setCharacter() gives each new one the anchor of its
        // slot.
        m_slots[slot].anchor = anchor;
        if (m_slots[slot].picture) {
            m_slots[slot].picture->setAnchorPoint(anchor);
        }
    }
}

void StoryStage::bringToFront(int slot) {
    // The depth is the same as before, so the slot never leaves its row.
    m_layer.reorderChild(m_slots[slot].node, depthOfSlot(slot));
}

void StoryStage::highlight(int code) {
    // With CODE_ALL nobody counts as talking, so all are greyed unless they are always bright. The
    // same goes for the code of a window, which names no character.
    const std::vector<int> talking = code == CODE_ALL ? std::vector<int>{} : slotsOf(code);
    for (int slot = 0; slot < CHARACTERS; ++slot) {
        if (engine::Sprite* const picture = m_slots[slot].picture) {
            const bool isBright = code == CODE_BACKGROUND || m_isAlwaysBright ||
                                  std::find(talking.begin(), talking.end(), slot) != talking.end();
            // Bright means the colour of the last tint of this slot, which is white only if there
            // was none.
            picture->setColor(isBright ? m_slots[slot].color : SILENT);
        }
    }
}

std::optional<engine::Rect> StoryStage::balloonRect(int code) const {
    const std::vector<int> slots = slotsOf(code);
    // CODE_ALL yields 13 slots and so no single balloon; an empty slot has no picture. Both give
    // no rectangle.
    const engine::Sprite* const picture = slots.size() == 1 ? m_slots[slots[0]].picture : nullptr;
    if (!picture) {
        return std::nullopt;
    }
    const std::string_view file = m_slots[slots[0]].file;
    const engine::Rect rect =
        findMessageRect(file.substr(0, file.find('.'))).value_or(engine::Rect{0, 0, 1, 1});
    const engine::Point one = picture->convertToWorldSpace(rect.origin());
    const engine::Point other = picture->convertToWorldSpace({rect.maxX(), rect.maxY()});
    // In a flipped picture the corners change sides: with x 200 and 120 the rectangle starts at
    // 120 and is 80 wide.
    return engine::Rect{std::min(one.x, other.x), std::min(one.y, other.y),
                        std::abs(one.x - other.x), std::abs(one.y - other.y)};
}
