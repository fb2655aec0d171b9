/*
 * Lays darkness, further animations, pictures and words into a running cut-in animation and keeps
 * them in step with it. The constructor builds them from the look. After that tick() reads the
 * animation's current frame, steps and shows the layers, and moves the followers to where named
 * parts of the animation, or of a guide layer, now are. Marks are turned into frame spans once,
 * when a thing is added. isOver() and hasReachedMusic() go by the visibility that the last tick()
 * left.
 */
#include "battle/presentations/CutInParts.h"

#include <algorithm>
#include <limits>

#include "engine/Sprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/CCMask.h"

namespace Quest {
namespace {

constexpr int kDarknessDepth = -30;
constexpr int kWordsDepth = 30;

constexpr int kDarkestPart = 128;
// From 0 to 128 takes 16 ticks, and the one that the constructor makes is the first.
constexpr int kDarkeningPerTick = 8;

// Null when the part isn't in this frame.
const LTSSPartFrameData* partNow(const RZSSPlayer& animation, const std::string& name) {
    const LTSSDataHandle& data = *animation.getLTSSDataHandle();
    // Past the end this stays on the last frame, and below 0 on the first. The data must have at
    // least one frame.
    const auto frame = std::min(static_cast<size_t>(std::max(0, animation.getCurrentFrame())),
                                data.frames.size() - 1);
    const auto& parts = data.frames[frame].parts;
    const auto part = std::ranges::find_if(parts, [&](const LTSSPartFrameData& each) {
        return data.parts[static_cast<size_t>(each.part)].name == name;
    });
    return part == parts.end() ? nullptr : &*part;
}

}  // namespace

CutInParts::CutInParts(RZSSPlayer& animation, const CutInLook& look) : m_animation(animation) {
    if (look.field != CutInLook::Field::Bright) {
        m_darkness = engine::ColorLayer::create({0, 0, 0, 0}, UtilityForKorvel::getWinSize());
        m_darkness->setOpacity(look.field == CutInLook::Field::Dark ? kDarkestPart : 0);
        // A child moves along with the animation, so its position is taken away again to keep the
        // layer at the window's origin.
        m_darkness->setPosition(engine::Point{} - animation.getPosition());
        animation.addChild(m_darkness, kDarknessDepth);
    }
    // Layers come before pictures and words, since follow() looks among them for the guide and
    // drops whatever needs one and finds none.
    for (const CutInLayer& layer : look.layers) {
        add(layer, look.lowersMusicUntil);
    }
    for (const CutInPicture& picture : look.masked) {
        add(picture);
    }
    for (const CutInWords& words : look.words) {
        add(words);
    }
    tick();
}

// An empty mark means from the start or without end. One whose frame comes back negative gives
// kNever: a missing start never shows, a missing end never hides. The leads move both ends
// earlier, but not below 0: a mark at frame 40 with a lead of 5 gives 35, one at 3 gives 0.
CutInParts::Span CutInParts::spanOf(const std::string& from, const std::string& until, int lead,
                                    int untilLead) const {
    constexpr int kNever = std::numeric_limits<int>::max();
    const auto frameOf = [this](const std::string& mark, int none) {
        const int frame = mark.empty() ? none : m_animation.getFrameNoOfTag(mark);
        return frame < 0 ? kNever : frame;
    };
    const int first = frameOf(from, 0);
    const int end = frameOf(until, kNever);
    return {first == kNever ? kNever : std::max(0, first - lead),
            end == kNever ? kNever : std::max(0, end - untilLead)};
}

void CutInParts::add(const CutInLayer& layer, const std::string& musicMark) {
    RZSSPlayer* const player = RZSSPlayer::create(layer.file, 1, layer.pictures);
    if (!player) {
        return;
    }
    player->setNoCache(true);
    player->stop();
    if (!layer.begin.empty()) {
        player->specifyFrame(std::max(0, player->getFrameNoOfTag(layer.begin)));
    } else if (layer.isInStep) {
        player->specifyFrame(
            std::min(m_animation.getCurrentFrame(), std::max(0, player->getTotalFrame() - 1)));
    }
    // Hidden at first, so that the tick that shows it doesn't step it as well and skip the frame
    // it begins with.
    player->setVisible(false);
    m_animation.addChild(player, layer.depth);
    // An empty restsFrom gives kNever, so the layer never rests. The music mark is sought in the
    // layer's own animation, the span's marks in the main one.
    m_layers.push_back({player, spanOf(layer.from, layer.until, layer.lead, layer.untilLead),
                        spanOf({}, layer.restsFrom).end, layer.isLast, layer.isGuide,
                        musicMark.empty() ? -1 : player->getFrameNoOfTag(musicMark)});
}

void CutInParts::add(const CutInPicture& picture) {
    engine::Sprite* sprite = engine::Sprite::create(picture.file);
    if (sprite && !picture.mask.empty()) {
        // These hold inside the mask, which place() later moves as a whole. Without a mask place()
        // sets the picture's own position.
        sprite->setPosition(picture.place);
        sprite->setScale(picture.scale);
        sprite = CCMask::create(engine::Sprite::create(picture.mask), sprite);
    }
    if (sprite) {
        follow(sprite, picture.depth, picture.path);
    }
}

void CutInParts::follow(engine::Node* node, int depth, const CutInPath& path, float angle) {
    const auto guide = std::ranges::find_if(m_layers, &Layer::isGuide);
    if (path.followsGuide && guide == m_layers.end()) {
        return;
    }
    m_animation.addChild(node, depth);
    // The span counts the main animation's frames even when the position comes from the guide. The
    // player is kept and not the layer, whose address changes when m_layers grows.
    m_followers.push_back({node, path.followsGuide ? guide->player : &m_animation, path,
                           spanOf(path.from, path.until), angle});
}

void CutInParts::add(const CutInWords& words) {
    if (words.text.empty()) {
        return;
    }
    constexpr float kGap = 4;
    auto* const node = engine::Node::create();
    if (words.width > 0) {
        auto* const rows = RZTextArea::createTextAreaAutoResizeHeight(
            words.text, words.width,
            {.pattern = words.pattern,
             .color = words.color,
             .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
        rows->setPosition({0, words.y});
        node->addChild(rows);
        follow(node, kWordsDepth, words.path, words.angle);
        return;
    }
    const size_t lineEnd = words.text.find('\n');
    const auto addLine = [&](const std::string& text, float side) {
        auto* const line = RZLabelTTF::createWithColor(text, words.pattern, words.color);
        // Of two lines the first goes up and the second down, by half its own height and the gap:
        // a height of 20 gives 14. A single line stays at y.
        line->setPosition({0, words.y + side * (line->getContentSize().height / 2 + kGap)});
        node->addChild(line);
    };
    // Only the first break splits the text; later ones stay in the second part.
    addLine(words.text.substr(0, lineEnd), lineEnd == std::string::npos ? 0.0f : 1.0f);
    if (lineEnd != std::string::npos) {
        addLine(words.text.substr(lineEnd + 1), -1);
    }
    follow(node, kWordsDepth, words.path, words.angle);
}

void CutInParts::tick() {
    if (m_darkness) {
        m_darkness->setOpacity(static_cast<uint8_t>(
            std::min(kDarkestPart, m_darkness->getOpacity() + kDarkeningPerTick)));
    }
    const int frame = m_animation.getCurrentFrame();
    for (const Layer& layer : m_layers) {
        const bool isShown = layer.span.holds(frame);
        if (frame >= layer.restsFrom) {
            // This comes before the question of the span, so a layer rests at its end even while
            // it is hidden.
            layer.player->tail();
        } else if (isShown && (layer.player->isVisible() || layer.isGuide)) {
            // Visibility is still that of the last tick here. A guide is never visible, so it
            // steps from the first frame of its span.
            layer.player->next();
        }
        layer.player->setVisible(isShown && !layer.isGuide);
        layer.player->setOpacity(m_animation.getOpacity());
    }
    // After the layers, as one of them may be the guide whose parts are read here.
    for (const Follower& follower : m_followers) {
        place(follower);
    }
}

void CutInParts::place(const Follower& follower) const {
    const CutInPath& path = follower.path;
    engine::Point place;
    for (const std::string& name : path.parts) {
        LTSSPartState part;
        if (follower.guide->getPartState(part, name)) {
            place += {part.x, part.y};
        }
    }
    // Until it enters, its parts rest in the middle.
    const bool isThere = place.x != 0 || place.y != 0;
    engine::Node& node = *follower.node;
    // A sum of exactly 0, 0 hides the node, so a path without parts never shows. The offset isn't
    // part of that test.
    node.setVisible(isThere && follower.span.holds(m_animation.getCurrentFrame()));
    node.setPosition(place + path.offset);
    node.setRotation(follower.angle);
    // A path that copies needs at least one part. Only the first gives opacity, scale and
    // rotation, though all add to the position.
    const LTSSPartFrameData* const part =
        path.copiesPart ? partNow(*follower.guide, path.parts.front()) : nullptr;
    int opacity = m_animation.getOpacity();
    if (part) {
        // Both opacities count: 200 with a part at 128 gives 100.
        opacity = opacity * std::clamp<int>(part->opacity, 0, 255) / 255;
        node.setScaleX(part->scaleX);
        node.setScaleY(part->scaleY);
        node.setRotation(follower.angle - part->rotation);
    }
    // Words lie in a plain node, so their opacity isn't set here.
    if (auto* const sprite = dynamic_cast<engine::Sprite*>(&node)) {
        sprite->setOpacity(static_cast<uint8_t>(opacity));
    }
}

// One visible last layer at its end is enough. While such layers are visible and none has ended,
// the animation's own end doesn't count; with none visible it alone decides.
bool CutInParts::isOver() const {
    bool isAwaited = false;
    for (const Layer& layer : m_layers) {
        if (layer.isLast && layer.player->isVisible()) {
            if (layer.player->isEndOfAnimation()) {
                return true;
            }
            isAwaited = true;
        }
    }
    return !isAwaited && m_animation.isEndOfAnimation();
}

bool CutInParts::hasReachedMusic() const {
    return std::ranges::any_of(m_layers, [](const Layer& layer) {
        return layer.musicFrame >= 0 && layer.player->isVisible() &&
               layer.player->getCurrentFrame() >= layer.musicFrame;
    });
}

void CutInParts::skip(int frames) {
    // A player of 70 frames that is at 50 goes to its end when moved by 30. Visibility and
    // followers catch up at the next tick().
    const auto moveOn = [frames](RZSSPlayer& player) {
        const int frame = player.getCurrentFrame() + frames;
        frame < player.getTotalFrame() ? player.specifyFrame(frame) : (void)player.tail();
    };
    moveOn(m_animation);
    for (const Layer& layer : m_layers) {
        moveOn(*layer.player);
    }
}

// Unlike skip(), this leaves the animation itself where it is.
void CutInParts::skipToEnd() {
    for (const Layer& layer : m_layers) {
        layer.player->tail();
    }
}

}  // namespace Quest
