#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/Sprite.h"
#include "framework/ui/animation/LTSSData.h"

namespace engine {
class BatchNode;
}

// Where a part was drawn last, in points of the player; without a sprite it was not drawn. In a
// mirrored player it is still the place from before the mirroring.
struct LTSSPartState {
    float x = 0;
    float y = 0;
    engine::Sprite* sprite = nullptr;
};

// Shows a sprite animation: runs its time line, draws its frames with sprites and hands the user
// data of the frames that it passes to the derived class. Screens use RZSSPlayer.
class LTSSPlayer : public engine::Sprite {
public:
    using PartState = LTSSPartState;
    using Callback = std::function<void(engine::Node* player)>;

    LTSSPlayer();
    ~LTSSPlayer() override;
    // With inner batching the parts of one texture are drawn together, without their blend types.
    bool initWithBatching(bool innerBatch);

    bool hasAnimation() const { return m_data != nullptr; }
    // Null without an animation.
    LTSSDataHandle* getLTSSDataHandle() const { return m_data.get(); }

    // ---- the time line, in frames ----
    int getFrameNo() const { return static_cast<int>(m_position); }
    // Shown with the next update.
    void setFrameNo(int frame);
    // Frames of the file for each that passes; negative plays backwards.
    float getStep() const { return m_step; }
    void setStep(float step) { m_step = step; }
    // Passes until the end; 0 never ends. A negative limit is ignored.
    int getLoop() const { return m_loopLimit; }
    void setLoop(int limit);
    int getLoopCount() const { return m_loopCount; }
    void setLoopCount(int count) { m_loopCount = count; }
    void clearLoopCount() { m_loopCount = 0; }
    // Whether late frames are skipped; otherwise each update counts as one frame of the screen.
    bool isFrameSkipEnabled() const { return m_isFrameSkipEnabled; }
    void setFrameSkipEnabled(bool isEnabled);

    // Called once the last pass has ended. Use playToEnd() where a flow waits for it.
    void setCallbackForEndOfAnimation(Callback callback) { m_onEnd = std::move(callback); }
    template <class Target, class Owner, class... Player>
    void setCallbackForEndOfAnimation(Target* target, void (Owner::*function)(Player*...)) {
        setCallbackForEndOfAnimation(makeCallback(target, function));
    }

    // ---- parts by their names; false when there is none ----
    bool getPartState(LTSSPartState& state, std::string_view name) const;
    bool getPartStatePrefix(LTSSPartState& state, std::string_view prefix) const;
    bool getLTSSPartState(LTSSPartState& state, std::string_view name) const {
        return getPartState(state, name);
    }

    // A fade out never makes the player more opaque, nor a fade in fainter.
    void runFadeOut(float duration, uint8_t opacity = 0);
    void runFadeIn(float duration, uint8_t opacity = 255);

    void onEnter() override;
    void onExit() override;
    void update(float dt) override;

    // Lets the sprite draw a part as its frame says.
    static void placePart(engine::Sprite* sprite, const LTSSPartFrameData& part, uint8_t opacity,
                          bool isMirrored = false);

protected:
    // A member function with or without the player as argument; a target that is gone is not
    // called.
    template <class Target, class Owner, class... Player>
    static Callback makeCallback(Target* target, void (Owner::*function)(Player*...)) {
        return [delegate = FastDelegate<Player*...>(target, function)](
                   [[maybe_unused]] engine::Node* player) {
            delegate(static_cast<Player*>(player)...);
        };
    }

    using Textures = std::vector<engine::Ref<engine::Texture>>;
    // Starts at frame 0. The textures are those of the parts' image numbers.
    void showAnimation(std::shared_ptr<const LTSSData> data, Textures textures);
    void clearAnimation();
    const Textures& getTextures() const { return m_textures; }

    void drawFrame(int frame);
    // Only when it would look different: many players rest, and most are slower than the screen.
    void redrawFrame(int frame);
    void setMirrored(bool isMirrored) { m_isMirrored = isMirrored; }
    void setPartColor(const engine::Color3& color);

    // Called with one record's user data, or null for a record without, in a frame that has some.
    // The sprite is the one that has just drawn the record, if any.
    virtual void userDataReached(const std::string* text, engine::Sprite* sprite) {}
    // Tells the user data of the frame that was drawn last.
    void tellDrawnUserData();

private:
    struct Look {
        int frame = 0;
        uint8_t opacity = 0;
        bool isMirrored = false;
        bool operator==(const Look&) const = default;
    };

    // The sprites that draw the parts of one texture which follow one another.
    struct Batch {
        engine::Ref<engine::BatchNode> node;
        std::vector<engine::Sprite*> sprites;
        size_t used = 0;
    };

    const LTSSFrameData& frameAt(int frame) const;
    bool advance(float dt);
    // True when a mark has led on to another frame before the end was reached.
    bool tellPassedFrames(int from);
    void tellUserData(int frame);
    engine::Sprite* spriteFor(const LTSSPartFrameData& part, engine::Texture* texture,
                              size_t order);
    engine::Sprite* nextBatchedSprite(engine::Texture* texture);

    // Shared, since user data can replace the animation that is being told.
    std::shared_ptr<const LTSSData> m_data;
    Textures m_textures;
    std::vector<LTSSPartState> m_states;                 // by part
    std::vector<engine::Ref<engine::Sprite>> m_sprites;  // by part, without inner batching
    std::vector<Batch> m_batches;                        // with inner batching
    size_t m_batch = 0;
    engine::Color3 m_partColor;
    std::optional<Look> m_drawn;

    float m_position = 0;
    float m_step = 0;
    int m_loopLimit = 0;
    int m_loopCount = 0;
    bool m_hasJumped = false;
    bool m_hasEnded = false;
    bool m_isFrameSkipEnabled = true;
    bool m_isInnerBatch = true;
    bool m_isMirrored = false;
    Callback m_onEnd;
};
