/*
 * Draws small scenes through the engine and compares the resulting pixels, or the number of draw
 * calls, uploads or allocations, with what is expected. The tests share a fixture that owns a
 * stage and its scene: put places a node there, and look takes a picture and turns chosen points
 * into a string of hex colours. Pictures are mostly painted in code under a name and then asked
 * for by that name, so painting has to come first. Places are in points with y upwards, while
 * painted pictures are measured in pixels, two to a point. An empty spot reads 000000.
 */
#include <gmock/gmock.h>

#include "engine/Actions.h"
#include "engine/AtlasLabel.h"
#include "engine/BatchNode.h"
#include "engine/ColorLayer.h"
#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Menu.h"
#include "engine/MenuItem.h"
#include "engine/NineSlice.h"
#include "engine/ProgressTimer.h"
#include "engine/RenderTexture.h"
#include "engine/Scheduler.h"
#include "engine/Sprite.h"
#include "engine/TextLabel.h"
#include "engine/Texture.h"
#include "engine/TextureCache.h"
#include "engine/Transition.h"
#include "engine/actions/ActionManager.h"
#include "engine/gl/MatrixStack.h"
#include "engine/gl/Program.h"
#include "engine/gl/ProgramCache.h"
#include "engine/gl/Renderer.h"
#include "framework/core/WeakPointer.h"
#include "tests/kit/Allocations.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/Paint.h"
#include "tests/kit/Stage.h"

using namespace engine;

namespace {

constexpr Color4 kRed{255, 0, 0, 255};
constexpr Color4 kBlue{0, 0, 255, 255};

// Red at the top left, green, blue at the bottom left, white; 40 x 40 points.
void paintQuarters() {
    // The painter gets places from 0 to 1 with y downwards, so p.y < 0.5 is the upper half. A
    // sprite with its middle at (100, 100) then reaches from 80 to 120 both ways.
    paint("quarters", 80, 80, [](Point p) {
        return p.y < 0.5f ? (p.x < 0.5f ? kRed : Color4{0, 255, 0, 255})
                          : (p.x < 0.5f ? kBlue : Color4{255, 255, 255, 255});
    });
}

class Drawing : public testing::Test {
protected:
    // Returns the node in its own type, so that a test can go on setting it up in the same line.
    // The pointer owns nothing; the scene holds the node.
    template <class T>
    T* put(T* node, float x, float y) {
        node->setPosition({x, y});
        scene->addChild(node);
        return node;
    }
    // The colours at a few points, joined.
    std::string look(std::initializer_list<Point> points) {
        // One picture serves all points, so the colours of one call belong to the same frame.
        const Ref<Image> picture = stage.picture();
        std::string colors;
        for (const Point& point : points) {
            colors += (colors.empty() ? "" : " ") + colorAt(*picture, point.x, point.y);
        }
        return colors;
    }

    // Has to be declared before scene: members are initialised in the order of their declaration,
    // and scene is asked from the finished stage.
    Stage stage;
    Scene* scene = stage.scene();
};

}  // namespace

TEST_F(Drawing, SpritesShowTheRightPartTheRightWayRound) {
    paintQuarters();
    // Three of the four corners are enough to tell mirroring from turning: flipped sideways gives
    // green, red, white, but turned clockwise blue, red, white.
    const struct {
        const char* what;
        std::function<void(Sprite*)> change;
        const char* colors;  // left top, right top, left bottom
    } cases[] = {
        {"plain", [](Sprite*) {}, "ff0000 00ff00 0000ff"},
        {"flipped sideways", [](Sprite* s) { s->setFlipX(true); }, "00ff00 ff0000 ffffff"},
        {"upside down", [](Sprite* s) { s->setFlipY(true); }, "0000ff ffffff ff0000"},
        {"turned clockwise", [](Sprite* s) { s->setRotation(90); }, "0000ff ff0000 ffffff"},
        {"upper right quarter, y down",
         [](Sprite* s) {
             // The rectangle counts in points from the upper left corner: x from 20 to 40 and y
             // from 0 to 20 is the green quarter. Twice the scale brings it back to 40 x 40, so
             // all three places fall on it.
             s->setTextureRect({20, 0, 20, 20});
             s->setScale(2);
         },
         "00ff00 00ff00 00ff00"},
        {"half faded", [](Sprite* s) { s->setOpacity(128); }, "800000 008000 000080"},
        {"tinted",
         [](Sprite* s) {
             // Each channel is multiplied by its share of 255: green gives 255 * 128 / 255 = 128,
             // hex 80, and blue times 0 is black.
             s->setColor({255, 128, 0});
         },
         "ff0000 008000 000000"},
    };
    for (const auto& [what, change, colors] : cases) {
        Sprite* sprite = put(Sprite::create("quarters"), 100, 100);
        change(sprite);
        EXPECT_EQ(look({{90, 110}, {110, 110}, {90, 90}}), colors) << what;
        // Left in the scene, the sprite would shine through the half faded one of a later case.
        sprite->removeFromParent();
    }
}

TEST_F(Drawing, AChangedTextureKeepsRectangleAndSize) {
    paintQuarters();
    paint("red", 80, 80, kRed);
    Sprite* sprite = put(Sprite::create("quarters", {0, 0, 10, 20}), 100, 100);
    sprite->setTexture(TextureCache::instance().get("red"));
    // The new picture is 40 x 40 points, but the part chosen at creation stays.
    EXPECT_EQ(sprite->getTextureRect(), Rect(0, 0, 10, 20));
    EXPECT_EQ(sprite->getContentSize(), Size(10, 20));
    EXPECT_EQ(look({{100, 100}}), "ff0000");

    Sprite* empty = put(Sprite::create(), 200, 100);
    EXPECT_EQ(look({{200, 100}}), "000000");
    empty->setTexture(TextureCache::instance().get("red"));
    empty->setTextureRect({0, 0, 40, 40});
    EXPECT_EQ(look({{200, 100}}), "ff0000");
}

TEST_F(Drawing, ARectangleWithoutTextureIsFilled) {
    Sprite* sprite = put(Sprite::create(), 100, 100);
    sprite->setColor({255, 0, 0});
    sprite->setContentSize({40, 40});
    // The content size alone gives no surface to fill. The texture rectangle does, from 80 to 120
    // both ways: (85, 115) lies inside, (130, 100) outside.
    EXPECT_EQ(look({{100, 100}}), "000000");
    sprite->setTextureRect({0, 0, 40, 40});
    sprite->setOpacity(128);
    EXPECT_EQ(look({{100, 100}, {85, 115}, {130, 100}}), "800000 800000 000000");
}

TEST_F(Drawing, ATextCutToNothingGetsMoreRoomAgain) {
    TextLabel* label = put(TextLabel::create("■■■", "", 40), 160, 240);
    const Rect whole = label->getTextureRect();
    // A width of zero must not be final: the rectangle saved before brings the text back.
    label->setTextureRect({0, 0, 0, whole.height});
    EXPECT_EQ(look({{160, 240}}), "000000");
    label->setTextureRect(whole);
    EXPECT_EQ(look({{160, 240}}), "ffffff");
}

TEST_F(Drawing, ATextBeyondTheLargestPictureIsCut) {
    std::string text;
    for (int i = 0; i < 200; ++i) {
        text += "■";
    }
    TextLabel* label = put(TextLabel::create(text, "", 20), -1900, 240);
    label->setAnchorPoint({0, 0.5f});
    // 200 squares of 20 points make 4000, which the label reports although its picture holds less.
    // The text starts at x = -1900, so x = 10 is 1910 points into it and x = 200 is 2100 points:
    // the cut falls between the two.
    EXPECT_EQ(label->getContentSize().width, 4000);
    EXPECT_EQ(look({{10, 240}, {200, 240}}), "ffffff 000000");
}

TEST_F(Drawing, NeighboursThatAgreeAreOneCall) {
    const ExpectedErrors errors("BatchNode");
    paint("red", 8, 8, kRed);
    paint("blue", 8, 8, kBlue);
    const auto calls = [this] {
        stage.frames();
        return Renderer::instance().getDrawCallCount();
    };
    // All five lie on the same spot, so their order matters and only neighbours can be joined: red
    // red, blue blue and red are three runs.
    for (const char* name : {"red", "red", "blue", "blue", "red"}) {
        put(Sprite::create(name), 10, 10);
    }
    EXPECT_EQ(calls(), 3u);
    // The second red moves to the top: red, blue blue, red red, again three runs.
    scene->getChildren()[1]->setZOrder(5);
    EXPECT_EQ(calls(), 3u);
    // Same texture as the red below it but another blending, so the last run breaks in two.
    static_cast<Sprite*>(scene->getChildren().back().get())->setBlending(Blending::kAdditive);
    EXPECT_EQ(calls(), 4u);

    // Others may lie between them in the order, but not on the screen.
    scene->removeAllChildren();
    // Eight pixels are 4 points: red reaches from 8 to 12 and blue from 11 to 15, so they overlap
    // within a row, while rows 10 points apart do not touch. All reds can therefore go before all
    // blues, in two calls instead of six, with blue still on top at x = 12.
    for (const float y : {10.0f, 20.0f, 30.0f}) {
        put(Sprite::create("red"), 10, y);
        put(Sprite::create("blue"), 13, y);
    }
    EXPECT_EQ(calls(), 2u);
    EXPECT_EQ(look({{9, 20}, {12, 20}}), "ff0000 0000ff");
    // This red reaches from 10 to 14 and has to lie over the blue of its row. Drawn along with the
    // earlier reds it would vanish beneath that blue, so it costs a third call.
    put(Sprite::create("red"), 12, 20);
    EXPECT_EQ(calls(), 3u);
    EXPECT_EQ(look({{12, 20}, {12, 30}}), "ff0000 0000ff");

    // Whatever the sprites were made with, a batch draws them with its own texture in one call.
    scene->removeAllChildren();
    BatchNode* batch = put(BatchNode::create("red"), 0, 0);
    for (const char* name : {"red", "blue", "red"}) {
        batch->addChild(Sprite::create(name));
        batch->getChildren().back()->setPosition({50, 50});
    }
    // A plain node is not taken in: the batch still has three children.
    batch->addChild(Node::create());
    EXPECT_EQ(batch->getChildrenCount(), 3u);
    EXPECT_EQ(calls(), 1u);
    EXPECT_EQ(look({{50, 50}}), "ff0000");
    batch->setTexture(TextureCache::instance().get("blue"));
    EXPECT_EQ(look({{50, 50}}), "0000ff");
    // Outside the batch it is its own again.
    const Ref<Node> sprite = batch->getChildren()[0].get();
    // This child was made with red and the batch is blue by now, so red at the end can only come
    // from the sprite's own texture. The Ref keeps it alive between its two parents.
    sprite->removeFromParent();
    batch->removeFromParent();
    put(sprite.get(), 50, 50);
    EXPECT_EQ(look({{50, 50}}), "ff0000");
}

TEST_F(Drawing, WhatNobodySeesIsNotDrawn) {
    // Counts what a single visit of the scene draws; beginFrame starts the count anew for the next
    // call. It does without the frames of the stage, so a clipping, target or projection set by
    // the test is in force during the visit.
    const auto calls = [this] {
        scene->visit();
        Renderer::instance().flush();
        const size_t count = Renderer::instance().getDrawCallCount();
        Renderer::instance().beginFrame();
        return count;
    };
    const std::vector<TextLabel*> labels{put(TextLabel::create("below", "", 12), 160, -20),
                                         put(TextLabel::create("beside", "", 12), 400, 240),
                                         put(TextLabel::create("seen", "", 12), 160, 240)};
    EXPECT_EQ(calls(), 1);
    // A label that was not drawn has not even made its picture.
    EXPECT_EQ(labels[0]->getTexture(), nullptr);
    {
        // The text around (160, 240) lies outside this rectangle, so nothing is left to draw.
        const ScissorScope clipped(Rect(0, 0, 100, 100));
        EXPECT_EQ(calls(), 0);
    }
    // Now part of the text rises above the lower edge, and a part is enough.
    labels[0]->setPositionY(1);
    EXPECT_EQ(calls(), 2);

    // A render texture has a window of its own.
    const Ref<RenderTexture> wide = RenderTexture::create(600, 480);
    wide->begin();
    // At 600 points wide, the render texture also reaches the label at x = 400.
    EXPECT_EQ(calls(), 3);
    wide->end();
    // So has a custom projection.
    struct Far : ProjectionDelegate {
        // Shows 640 x 960 points, which brings x = 400 into view.
        void updateProjection() override {
            MatrixStack::projection().load(Matrix::orthographic(0, 640, 0, 960, -1, 1));
        }
    } far;
    labels[1]->setString("beside again");
    Director::instance().setProjectionDelegate(&far);
    Director::instance().setProjection(Projection::Custom);
    EXPECT_EQ(calls(), 3);
    Director::instance().setProjection(Projection::Perspective);
    EXPECT_EQ(calls(), 2);
}

TEST_F(Drawing, EqualTextsShareTheirPicture) {
    TextLabel* const first = put(TextLabel::create("1,000", "", 12), 100, 100);
    TextLabel* const second = put(TextLabel::create("1,000", "", 12), 200, 100);
    // The size counts as well as the text, so this one gets a picture of its own.
    TextLabel* const larger = put(TextLabel::create("1,000", "", 14), 250, 100);
    stage.frames();
    EXPECT_EQ(first->getTexture(), second->getTexture());
    EXPECT_NE(first->getTexture(), larger->getTexture());
    second->setString("999");
    stage.frames();
    EXPECT_NE(first->getTexture(), second->getTexture());
    // It goes with the last label that shows it.
    const WeakPointer<Texture> last = first->getTexture();
    // Since second has moved on, first is the last label with this text in size 12. The weak
    // pointer does not hold the texture, so it turns null when the picture goes.
    first->setString("999");
    stage.frames();
    EXPECT_EQ(last.get(), nullptr);
}

TEST_F(Drawing, ChangingTextsDoNotCutTheFrameUp) {
    std::vector<TextLabel*> labels;
    for (int i = 0; i < 40; ++i) {
        labels.push_back(put(TextLabel::create(std::to_string(i), "", 12), 160, 10.0f * i));
    }
    stage.frames();
    // Every fourth of 40 labels changes, ten in all, and their new pictures still count as one
    // upload.
    for (size_t i = 0; i < labels.size(); i += 4) {
        labels[i]->setString("new " + std::to_string(i));
    }
    stage.frames();
    EXPECT_EQ(Renderer::instance().getUploadCount(), 1);
}

TEST_F(Drawing, NewPixelsGoToTheirTextureAlsoAfterAMask) {
    // Draws with two textures at once, the second as a mask. What it shows does not matter; it
    // only leaves the renderer in the state after a masked draw.
    class Masked : public Node {
    public:
        void draw() override {
            Renderer::instance().draw(
                quads.place(getWorldMatrix(), getWorldRevision()),
                {.texture = texture,
                 .program = ProgramCache::instance().forTextures(texture->getFormat()),
                 .mask = mask});
        }
        QuadBuffer quads{1};
        // draw reads its format, so it has to be set before the first frame.
        Texture* texture = nullptr;
        Texture* mask = nullptr;
    };
    paint("red", 40, 40, kRed);
    paint("blue", 40, 40, kBlue);
    Masked* masked = put(autoreleased(Ref<Masked>::adopt(new Masked())), 0, 0);
    masked->texture = TextureCache::instance().get("red");
    masked->mask = TextureCache::instance().get("blue");
    stage.frames();
    // Replaces the red picture by one green pixel right after the masked draw. Had the pixel gone
    // to the texture of the mask, red would stay red and blue would change.
    masked->texture->upload(*Image::createFromPixels(1, 1, {0, 255, 0, 255}));
    masked->removeFromParent();
    // The texture is a single pixel by now, so the rectangle gives the sprite a size worth looking
    // at.
    put(Sprite::create("red"), 100, 100)->setTextureRect({0, 0, 40, 40});
    put(Sprite::create("blue"), 200, 100);
    EXPECT_EQ(look({{100, 100}, {200, 100}}), "00ff00 0000ff");
}

TEST_F(Drawing, OpacityStaysWithItsNode) {
    paint("red", 40, 40, kRed);
    Sprite* parent = put(Sprite::create("red"), 100, 100);
    Sprite* child = Sprite::create("red");
    // Counted from the lower left corner of the parent at (90, 90), so the child has its middle at
    // (130, 100), clear of the parent, which ends at x = 110.
    child->setPosition({40, 10});
    parent->addChild(child);
    parent->setOpacity(0);
    EXPECT_EQ(look({{100, 100}, {130, 100}}), "000000 ff0000");
}

TEST_F(Drawing, NineSlicesStretchTheirMiddle) {
    // A white rim of 2 points around red.
    paint("frame", 20, 20, [](Point p) {
        // The distance to the nearest edge as a share of the picture: 0.2 of 10 points is the rim
        // of 2.
        const bool isRim = std::min({p.x, p.y, 1 - p.x, 1 - p.y}) < 0.2f;
        return isRim ? Color4{255, 255, 255, 255} : kRed;
    });
    NineSlice* frame = put(NineSlice::create("frame", {}, {3, 3, 4, 4}), 100, 100);
    EXPECT_EQ(frame->getContentSize(), Size(10, 10));
    frame->setContentSize({100, 60});
    // The frame reaches from 50 to 150 and from 70 to 130. The 3 points on each side of the middle
    // part keep their size, so 51 is in the rim and 54 is already red. Stretched as a whole, the
    // rim would be 20 points wide and 54 white.
    EXPECT_EQ(look({{51, 100}, {54, 100}, {148, 71}, {140, 75}}), "ffffff ff0000 ffffff ff0000");
    EXPECT_EQ(frame->getChildrenCount(), 0u);
    frame->setOpacity(0);
    EXPECT_EQ(look({{100, 100}}), "000000");
    // Without its picture it takes its room, and shows nothing.
    put(NineSlice::create("missing.png"), 200, 200)->setContentSize({50, 50});
    EXPECT_EQ(look({{200, 200}}), "000000");
}

TEST_F(Drawing, ProgressGrowsFromItsMidpoint) {
    paint("red", 80, 80, kRed);
    ProgressTimer* timer = put(ProgressTimer::create(Sprite::create("red")), 100, 100);
    const std::initializer_list<Point> places = {{85, 110}, {115, 110}, {115, 90}, {85, 90}};
    timer->setMidpoint({0, 0});
    // The bar changes only in width, starting from the left edge: at 50 it ends at x = 100,
    // between the places 85 and 115.
    timer->setBarChangeRate({1, 0});
    // 250 counts as 100 and NaN as 0. The radial kind fills clockwise from the top, so 25 is the
    // upper right quarter alone and 75 leaves out only the upper left one.
    const std::tuple<ProgressTimer::Type, float, const char*> cases[] = {
        {ProgressTimer::Type::Bar, 0, "000000 000000 000000 000000"},
        {ProgressTimer::Type::Bar, 50, "ff0000 000000 000000 ff0000"},
        {ProgressTimer::Type::Bar, 250, "ff0000 ff0000 ff0000 ff0000"},
        {ProgressTimer::Type::Bar, NAN, "000000 000000 000000 000000"},
        {ProgressTimer::Type::Radial, 25, "000000 ff0000 000000 000000"},
        {ProgressTimer::Type::Radial, 75, "000000 ff0000 ff0000 ff0000"},
    };
    for (const auto& [type, percentage, colors] : cases) {
        timer->setType(type);
        timer->setPercentage(percentage);
        EXPECT_EQ(look(places), colors) << percentage;
    }
    EXPECT_EQ(timer->getChildrenCount(), 0u);
    // The tint has to reach the picture although the sprite is no child of the timer.
    timer->setColor({0, 0, 0});
    timer->setPercentage(100);
    EXPECT_EQ(look({{115, 110}}), "000000");
}

TEST_F(Drawing, ClippingKeepsTheOuterRectangle) {
    class Clip : public Node {
    public:
        void visit() override {
            // Has to live until the children are visited; when it ends, the rectangle from before
            // is in force again.
            const ScissorScope scope(getNodeToWorldTransform().apply(Rect({}, getContentSize())));
            Node::visit();
        }
    };
    const auto clip = [](const Size& size) {
        Node* node = autoreleased(Ref<Node>::adopt(new Clip()));
        node->setContentSize(size);
        return node;
    };
    // In the scene, outer reaches from 50 to 150 and inner from 100 to 200, so inner may show red
    // only up to 150. If its rectangle replaced the outer one, (160, 160) would be red.
    Node* outer = put(clip({100, 100}), 50, 50);
    Node* inner = clip({100, 100});
    inner->setPosition({50, 50});
    inner->addChild(ColorLayer::create(kRed));
    outer->addChild(inner);
    // Visited after inner, this strip shows that the outer rectangle is back: it is 300 points
    // high but ends at y = 150, between (60, 140) and (60, 160).
    Node* after = ColorLayer::create(kBlue, {20, 300});
    outer->addChild(after);
    put(ColorLayer::create(kRed, {10, 10}), 0, 0);
    EXPECT_EQ(look({{110, 110}, {160, 160}, {60, 140}, {60, 160}, {5, 5}}),
              "ff0000 000000 0000ff 000000 ff0000");
}

TEST_F(Drawing, RenderTexturesHoldWhatIsVisitedInThem) {
    paintQuarters();
    const Ref<Sprite> sprite = Sprite::create("quarters");
    sprite->setPosition({20, 20});
    const Ref<RenderTexture> drawing = RenderTexture::create(40, 40);
    // Before anything is drawn all bytes are zero: 40 points are 80 pixels a side, with 4 bytes
    // each.
    EXPECT_EQ(drawing->createImage()->getPixels(), std::vector<uint8_t>(80 * 80 * 4));
    drawing->beginWithClear({0, 0, 0, 0});
    sprite->visit();
    drawing->end();

    const Ref<Image> picture = drawing->createImage();
    ASSERT_EQ(picture->getWidth(), 80);
    EXPECT_THAT(std::vector(picture->getPixels().begin(), picture->getPixels().begin() + 4),
                testing::ElementsAre(255, 0, 0, 255));
    // By default the top row comes first, with the red corner. With false it is the bottom row,
    // whose blue corner has 255 in its third byte.
    EXPECT_EQ(drawing->createImage(false)->getPixels()[2], 255);

    put(drawing.get(), 100, 100);
    EXPECT_EQ(look({{90, 110}, {110, 110}, {90, 90}}), "ff0000 00ff00 0000ff");

    // Larger than any texture: coarser, but as large on the screen.
    const Ref<RenderTexture> huge = RenderTexture::create(100'000, 50);
    ASSERT_NE(huge, nullptr);
    EXPECT_NEAR(huge->getSprite()->getBoundingBox().width, 100'000, 100);
}

TEST_F(Drawing, AtlasLabelsNeverReadOutsideTheirSheet) {
    // Four cells of 10 x 10 points in two rows, from the letter 'a' on.
    paint("sheet", 40, 40, [](Point p) {
        // This makes a white, b cyan, c magenta and d blue.
        return Color4{static_cast<uint8_t>(p.x < 0.5f ? 255 : 0),
                      static_cast<uint8_t>(p.y < 0.5f ? 255 : 0), 255, 255};
    });
    AtlasLabel* label = put(AtlasLabel::create("", "sheet", 10, 10, 'a'), 0, 0);
    // z lies 25 cells after a, beyond the sheet, and the backtick one before it; the kanji is one
    // character of several bytes. Each takes its 10 points and shows nothing, so b still starts at
    // x = 50.
    label->setString("adz海`b");
    EXPECT_EQ(label->getContentSize(), Size(60, 10));
    EXPECT_EQ(look({{5, 5}, {15, 5}, {25, 5}, {35, 5}, {45, 5}, {55, 5}}),
              "ffffff 0000ff 000000 000000 000000 00ffff");
    label->setOpacity(128);
    EXPECT_EQ(look({{5, 5}}), "808080");
    put(AtlasLabel::create("1", "missing.png", 10, 10, '0'), 0, 0)->setString("22");
    EXPECT_EQ(look({{5, 5}}), "808080");
}

TEST_F(Drawing, GradientsRunAlongTheirDirection) {
    GradientLayer* layer = GradientLayer::create(kRed, kBlue, {0, 1});
    put(layer, 0, 0);
    // The direction points upwards, so the first colour is at the bottom and the second at the
    // top.
    EXPECT_EQ(look({{160, 0}, {160, 479}}), "ff0000 0000ff");
    layer->setDirection({-1, 0});
    EXPECT_EQ(look({{0, 240}}), "0000ff");
    layer->setOpacity(0);
    EXPECT_EQ(look({{0, 240}}), "000000");
}

// ---- the loss of the surface ----

TEST_F(Drawing, EveryKindOfPictureSurvivesTheLossOfTheSurface) {
    paintQuarters();
    // In force for the next picture only. Four bits a channel cannot hold 250, 130 and 60 exactly,
    // so the restored texture has to be rounded in the same way.
    Texture::setDefaultFormat(PixelFormat::Rgba4444);
    paint("coarse", 40, 40, {250, 130, 60, 255});
    Texture::setDefaultFormat(PixelFormat::Rgba8888);
    put(Sprite::create("quarters"), 50, 400);
    put(Sprite::create("coarse"), 100, 400);
    put(Sprite::create("tests/engine/pictures/orange.jpg"), 150, 400)->setScale(5);
    put(NineSlice::create("quarters"), 250, 400)->setContentSize({90, 60});
    put(TextLabel::create("海賊", "", 40), 100, 300);
    put(ColorLayer::create(kBlue, {20, 20}), 0, 0);
    // A program that nobody but the sprite knows.
    put(Sprite::create("quarters"), 50, 200)
        ->setProgram(Program::create(ProgramCache::textureVertexSource(), R"(
            precision lowp float;
            varying mediump vec2 v_texCoord;
            uniform sampler2D u_texture;
            void main() { gl_FragColor = texture2D(u_texture, v_texCoord).bgra; })"));
    const Ref<RenderTexture> drawing = RenderTexture::create(40, 40);
    // Clears the render texture to one colour and reads it back: before the loss to get a texture
    // made from pixels in memory, after it to see that drawing into it works again.
    const auto fill = [&](const Color4& color) {
        drawing->beginWithClear(color);
        drawing->end();
        return drawing->createImage();
    };
    put(Sprite::createWithTexture(Texture::create(fill(kRed))), 150, 200);
    const Ref<Node> passing = put(Sprite::create("tests/engine/pictures/orange.tif"), 0, 0);
    // Out of the cache, so that asking for the same file during the loss cannot find this texture.
    TextureCache::instance().remove("tests/engine/pictures/orange.tif");
    passing->removeFromParent();
    const Ref<Image> before = stage.picture();

    stage.loseSurface();
    // Meanwhile pictures are loaded and go.
    const Ref<Sprite> late = Sprite::create("tests/engine/pictures/orange.tif");
    const_cast<Ref<Node>&>(passing) = nullptr;
    drainAutoreleasePool();
    Director::instance().restoreSurface();
    EXPECT_TRUE(stage.picture()->getPixels() == before->getPixels());
    EXPECT_EQ(fill(kBlue)->getPixels()[2], 255);
    // Created while the surface was lost, and it still has to show its picture.
    put(late.get(), 300, 200);
    EXPECT_EQ(look({{300, 200}}), "ff8000");
}

TEST_F(Drawing, ATransitionSurvivesTheLossOfTheSurface) {
    paintQuarters();
    put(Sprite::create("quarters"), 20, 20);
    Scene* next = Scene::create();
    next->addChild(ColorLayer::create(kBlue));
    next->addChild(TextLabel::create("■", "", 200));
    Director::instance().pushScene(Transition::moveInFromRight(0.25f, next));
    // Eight frames stop within the slide, and ten more after the restoring see it through.
    stage.frames(8);
    const Ref<Image> before = stage.picture();
    stage.loseSurface();
    Director::instance().restoreSurface();
    EXPECT_TRUE(stage.picture()->getPixels() == before->getPixels());
    stage.frames(10);
    EXPECT_EQ(Director::instance().getRunningScene(), next);
    // The middle of the large square is in the lower left corner, so it covers (10, 10) but not
    // (300, 300).
    EXPECT_EQ(look({{10, 10}, {300, 300}}), "ffffff 0000ff");
}

TEST_F(Drawing, APictureThatIsGoneAfterALossLeavesAGap) {
    bool isThere = true;
    // Asked for the pixels at creation and again after a loss; false means that there are none.
    // The 100 bytes are 10 x 10 pixels of full coverage, which show as white.
    const Texture::Source source = [&](Texture& texture) {
        const std::vector<uint8_t> pixels(100, 255);
        return isThere && texture.uploadCoverage(10, 10, pixels.data());
    };
    put(ColorLayer::create(kBlue), 0, 0);
    put(Sprite::createWithTexture(Texture::create(source)), 100, 100);
    EXPECT_EQ(look({{100, 100}}), "ffffff");
    // The first round takes the picture away, and the blue layer shows through. The second brings
    // it back, so a failed restoring is not final.
    for (const char* color : {"0000ff", "ffffff"}) {
        isThere = !isThere;
        stage.loseSurface();
        Director::instance().restoreSurface();
        EXPECT_EQ(look({{100, 100}}), color);
    }
}

TEST_F(Drawing, ABrokenProgramIsReportedAndDrawsNothing) {
    const ExpectedErrors errors("Program");
    EXPECT_EQ(Program::create("no shader", "at all"), nullptr);
    EXPECT_EQ(look({{5, 5}}), "000000");
}

#ifdef __SANITIZE_ADDRESS__
TEST_F(Drawing, AStillSceneAllocatesNothing) {
    class Ticking : public Node {
    public:
        // Empty, so that only the way from the scheduler to it is measured.
        void tick(float) {}
    };
    paintQuarters();
    for (int i = 0; i < 50; ++i) {
        put(Sprite::create("quarters"), 10.0f + i, 100);
    }
    put(TextLabel::create("still", "", 20), 100, 100);
    put(AtlasLabel::create("12", "quarters", 10, 10, '0'), 100, 100);
    put(NineSlice::create("quarters"), 100, 100);
    put(GradientLayer::create(kRed, kBlue), 0, 0);
    put(Menu::create({ImageMenuItem::create(Sprite::create("quarters"))}), 100, 100);
    ProgressTimer* timer = put(ProgressTimer::create(Sprite::create("quarters")), 100, 100);
    timer->setType(ProgressTimer::Type::Radial);
    timer->setPercentage(60);
    Ticking* ticking = put(autoreleased(Ref<Ticking>::adopt(new Ticking())), 0, 0);
    ticking->scheduleUpdate();
    ticking->schedule(&Ticking::tick);
    ticking->runAction(RepeatForever::create(RotateBy::create(1, 360)));
    // What is made once, such as the pictures of the texts, is made here and not counted below.
    stage.frames(2);
    // One step of time without a frame of the stage: actions and scheduled methods run, and the
    // visit hands the scene to the renderer.
    const auto goOn = [this] {
        ActionManager::instance().step(0.01f);
        Scheduler::instance().step(0.01f);
        scene->visit();
    };
    EXPECT_EQ(countAllocations(goOn), 0);
    // What OpenGL allocates is its own business.
    Renderer::instance().flush();
    // The counter-check: adding a node has to allocate, or the zero above would prove nothing.
    EXPECT_GT(countAllocations([this] { scene->addChild(Node::create()); }), 0);
}
#endif
