/*
 * Builds three scenes that show the engine at work: pictures, texts with controls, and depth. Each
 * starts with newPage, which paints the pictures under their names and lays down background and
 * title; the add functions then fill one strip of the page each by asking for those names. Places
 * are in points on a page of 320 x 480, while pictures are painted in pixels, two to a point.
 * Drawing follows the order of adding, which the depth page relies on to change the projection
 * between its parts.
 */
#include "tests/engine/Gallery.h"

#include <cmath>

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
#include "engine/TextLabel.h"
#include "engine/Texture.h"
#include "engine/TextureCache.h"
#include "engine/TileMap.h"
#include "engine/controls/EditBox.h"
#include "engine/controls/Slider.h"
#include "engine/controls/ZoomScrollView.h"
#include "engine/gl/MatrixStack.h"
#include "engine/gl/ProgramCache.h"
#include "engine/gl/Renderer.h"
#include "tests/kit/Paint.h"

using namespace engine;

namespace {

constexpr Color3 kSand{240, 225, 190};

void paintEverything() {
    paintCoin("coin.png", 96);
    paintFrame("frame.png", 64);
    paintCharacters("digits.png", 24, 32, 8, "/0123456789:");
    paint("flag.png", 96, 64, [](Point p) {
        // The two bars look equally thick because their shares differ with the sides: 0.14 of 96
        // pixels is about 13, and so is 0.2 of 64. The upright one stands left of the middle, so a
        // flipped flag can be told from a plain one.
        const bool isCross = std::abs(p.x - 0.35f) < 0.07f || std::abs(p.y - 0.5f) < 0.1f;
        return isCross ? Color4{250, 245, 230, 255}
                       : Color4{static_cast<uint8_t>(120 + 100 * p.x), 40, 50, 255};
    });
    paint("glow.png", 96, 96, [](Point p) {
        // Light falls from 1 in the middle to 0 at the edge, and its square is the alpha: halfway
        // out 0.5 gives 63. The corners would come out negative, about -0.41, and squaring would
        // make them bright again, hence the limit at 0.
        const float light = std::max(1 - p.distance({0.5f, 0.5f}) * 2, 0.0f);
        return Color4{90, 160, 255, static_cast<uint8_t>(255 * light * light)};
    });
    paint("star.png", 96, 96, [](Point p) {
        const Point q = p - Point{0.5f, 0.5f};
        const float angle = std::atan2(q.y, q.x);
        // White everywhere, with the shape in the alpha alone, which is what Masked reads. The
        // radius swings between 0.18 and 0.48 five times around; straight up the angle is -1.57,
        // the cosine is 1, and so one tip points upwards.
        return Color4{
            255, 255, 255,
            q.length() < 0.33f + 0.15f * std::cos(5 * angle + 1.57f) ? uint8_t{255} : uint8_t{0}};
    });
    paint("track.png", 240, 12, {70, 80, 100, 255});
    paint("progress.png", 240, 12, [](Point p) {
        return Color4{static_cast<uint8_t>(90 + 160 * p.x), 210, 90, 255};
    });
    paint("ring.png", 120, 120, [](Point p) {
        const float radius = p.distance({0.5f, 0.5f});
        return Color4{80, 200, 220, radius < 0.5f && radius > 0.34f ? uint8_t{255} : uint8_t{0}};
    });
    paint("hand.png", 120, 120, [](Point p) {
        // The line runs from the middle to the upper edge, so turning the square picture swings it
        // like the hand of a clock.
        return Color4{250, 240, 220,
                      std::abs(p.x - 0.5f) < 0.03f && p.y < 0.5f ? uint8_t{255} : uint8_t{0}};
    });
    paint("sea.png", 64, 32, [](Point p) {
        const bool isSecond = p.x > 0.5f;
        // The picture holds two tiles side by side. Across one tile p.x * 2 grows by 1, and down
        // it p.y does too, each a full turn of the sine, so the waves go on without a seam from
        // tile to tile.
        const float wave = std::sin((p.x * 2 + p.y) * 6.283f) * 18;
        return Color4{20, static_cast<uint8_t>((isSecond ? 110 : 80) + wave),
                      static_cast<uint8_t>((isSecond ? 190 : 160) + wave), 255};
    });
}

template <class T>
T* put(Node* parent, T* node, float x, float y) {
    node->setPosition({x, y});
    parent->addChild(node);
    return node;
}

TextLabel* caption(Node* parent, const std::string& text, float x, float y) {
    TextLabel* label = TextLabel::create(text, "", 10);
    label->setColor(kSand);
    return put(parent, label, x, y);
}

Scene* newPage(const std::string& title) {
    // Before anything else, because the nodes of the page ask for these pictures by name.
    paintEverything();
    Scene* scene = Scene::create();
    scene->addChild(GradientLayer::create({14, 30, 60, 255}, {30, 70, 100, 255}));
    TextLabel* label = TextLabel::create(title, "", 20);
    put(scene, label, 160, 458);
    return scene;
}

// A node that clips its children to its own rectangle.
class Clip : public Node {
public:
    void visit() override {
        // Stays in force while the children are visited and ends with this method. The rectangle
        // is that of the node in the scene, so it moves along with its parents.
        const ScissorScope scope(getNodeToWorldTransform().apply(Rect({}, getContentSize())));
        Node::visit();
    }
};

Node* clip(const Size& size) {
    // Autoreleased, so a parent has to take the node before the pool is drained.
    Node* node = autoreleased(Ref<Node>::adopt(new Clip()));
    node->setContentSize(size);
    // A faint layer of the same size makes the clipped area visible.
    node->addChild(ColorLayer::create({255, 255, 255, 40}, size));
    return node;
}

// Shows its texture in the shape of another one.
class Masked : public Sprite {
public:
    void draw() override {
        // Compiled at the first draw and then found in the cache under its name, also by other
        // nodes of this class.
        Program* program = ProgramCache::instance().get("masked");
        if (!program) {
            program = Program::create(ProgramCache::textureVertexSource(), R"(
                precision lowp float;
                varying vec4 v_fragmentColor;
                varying mediump vec2 v_texCoord;
                uniform sampler2D u_texture;
                uniform sampler2D u_mask;
                void main() {
                    gl_FragColor = v_fragmentColor * texture2D(u_texture, v_texCoord) *
                                   texture2D(u_mask, v_texCoord).a;
                })");
            ProgramCache::instance().add("masked", program);
        }
        // Flag and star are read at the same coordinates, so the star is stretched over the whole
        // flag. Its alpha scales all four channels, while tint and opacity still come from the
        // quad.
        const Texture* mask = TextureCache::instance().get("star.png");
        QuadBuffer quad(1);
        quad.edit()[0] = getQuad();
        Renderer::instance().draw(quad.place(getWorldMatrix(), getWorldRevision()),
                                  {getTexture(), program, getBlending(), mask});
    }
};

// Leaves the projection that it sets to all that is drawn after it.
class ProjectionSwitch : public Node {
public:
    explicit ProjectionSwitch(Projection projection) : m_projection(projection) {}
    void visit() override {
        // Set before the children and not put back afterwards, so siblings that are visited later
        // are drawn with it too.
        Director::instance().setProjection(m_projection);
        Node::visit();
    }

private:
    Projection m_projection;
};

// Looks over the sea towards the horizon.
class SeaCamera : public ProjectionDelegate {
public:
    void updateProjection() override {
        // Replaces both matrices. The eye stands 250 above the plane and looks at a point 500
        // further on, so the view sinks by 1 for every 2 ahead; z points up, and x = 0 is the
        // middle of the view.
        MatrixStack::projection().load(Matrix::perspective(120, 320.0f / 480, 1, 2000));
        MatrixStack::modelView().load(Matrix::lookAt({0, -255, 250}, {0, 245, 0}, {0, 0, 1}));
    }
};

void addSprites(Scene* scene) {
    put(scene, Sprite::create("coin.png"), 40, 400);
    put(scene, Sprite::create("flag.png"), 105, 400)->setRotation(20);
    Sprite* flipped = put(scene, Sprite::create("flag.png"), 165, 400);
    flipped->setFlipX(true);
    flipped->setColor({150, 200, 255});
    put(scene, Sprite::create("coin.png"), 225, 400)->setOpacity(110);
    // The coin is 96 pixels or 48 points wide, so 24 is its left half.
    put(scene, Sprite::create("coin.png", {0, 0, 24, 48}), 280, 400);
    caption(scene, "plain", 40, 366);
    caption(scene, "turned", 105, 366);
    caption(scene, "flipped, tinted", 165, 366);
    caption(scene, "faint", 225, 366);
    caption(scene, "left half", 280, 366);
}

void addBatch(Scene* scene) {
    BatchNode* batch = BatchNode::create("coin.png");
    for (int i = 0; i < 24; ++i) {
        Sprite* coin = Sprite::create("coin.png");
        // The coins go from x = 20 to about 300, in a wave of 14 points up and down. Their size
        // grows from 0.3 to 0.52 and starts again after twelve.
        coin->setPosition({20.0f + i * 12.2f, 320 + 14 * std::sin(i * 0.6f)});
        coin->setScale(0.3f + 0.02f * static_cast<float>(i % 12));
        batch->addChild(coin);
    }
    scene->addChild(batch);
    caption(scene, "a batch of 24", 160, 290);
}

void addBlending(Scene* scene) {
    for (int i = 0; i < 3; ++i) {
        // The glows are 48 points wide but only 22 apart, so they overlap and their light adds up.
        Sprite* glow = put(scene, Sprite::create("glow.png"), 40.0f + 22 * i, 240);
        glow->setBlending(Blending::kAdditive);
    }
    caption(scene, "added light", 62, 205);
    Masked* masked = autoreleased(Ref<Masked>::adopt(new Masked()));
    masked->initWithFile("flag.png");
    put(scene, masked, 160, 240)->setScale(1.4f);
    caption(scene, "masked", 160, 205);

    RenderTexture* drawing = RenderTexture::create(60, 60);
    // Never part of the scene: it is drawn once into the render texture, between beginWithClear
    // and end, and may go when the function returns.
    const Ref<Node> content = Node::create();
    put(content.get(), Sprite::create("coin.png"), 20, 20);
    put(content.get(), Sprite::create("flag.png"), 40, 42)->setScale(0.6f);
    drawing->beginWithClear({40, 90, 70, 255});
    content->visit();
    drawing->end();
    put(scene, drawing, 255, 240)->setRotation(-10);
    caption(scene, "drawn aside", 255, 200);
}

void addClipping(Scene* scene) {
    Node* outer = put(scene, clip({120, 70}), 20, 110);
    put(outer, Sprite::create("coin.png"), 10, 60)->setScale(1.5f);
    // In the scene, outer covers 20 to 140 by 110 to 180 and this one 80 to 160 by 85 to 145. It
    // sticks out to the right and below, and only the shared part may show the flag.
    Node* inner = put(outer, clip({80, 60}), 60, -25);
    put(inner, Sprite::create("flag.png"), 40, 30)->setScale(2.5f);
    // Added after the inner clip and across the corner of the outer one, it shows whether the
    // outer rectangle is back in force.
    put(outer, Sprite::create("coin.png"), 112, 64)->setScale(0.5f);
    caption(scene, "clipped, and clipped again", 80, 98);

    put(scene, ColorLayer::create({220, 60, 60, 128}, {50, 50}), 180, 125);
    put(scene, ColorLayer::create({60, 120, 220, 128}, {50, 50}), 200, 110);
    GradientLayer* gradient =
        GradientLayer::create({250, 200, 80, 255}, {120, 30, 90, 255}, {1, 1});
    gradient->setContentSize({50, 65});
    put(scene, gradient, 258, 110);
    caption(scene, "colours", 240, 98);
}

void addTexts(Scene* scene) {
    const std::string text = "風が吹けば、船は進む。 The wind fills every sail.";
    for (int i = 0; i < 3; ++i) {
        const float x = 8.0f + 104 * i;
        put(scene, ColorLayer::create({0, 0, 0, 70}, {96, 70}), x, 370);
        // One index picks both alignments, so three boxes show each value of either once. They
        // start at 8, 112 and 216 and end at 312.
        TextLabel* label = TextLabel::create(text, "", 12, {96, 70}, static_cast<TextAlignment>(i),
                                             static_cast<VerticalTextAlignment>(i));
        label->setAnchorPoint({0, 0});
        put(scene, label, x, 370);
    }
    TextLabel* label = put(scene, TextLabel::create("With a shadow", "", 18), 80, 350);
    label->setColor({255, 221, 77});
    TextLabel* shadow = TextLabel::create("With a shadow", "", 18);
    // Counted from the lower left corner of the label, the shadow lies one point to the right and
    // one down. The order of -1 below puts it behind the text it belongs to.
    shadow->setAnchorPoint({0, 0});
    shadow->setPosition({1, -1});
    shadow->setColor(kBlack);
    label->addChild(shadow, -1);
    // The cells are 24 x 32 pixels, so 12 x 16 points. The sheet starts at the slash because
    // slash, ten digits and colon follow each other in ASCII, and a character finds its cell by
    // its distance from the first.
    put(scene, AtlasLabel::create("12:45/60", "digits.png", 12, 16, '/'), 190, 342);
}

void addFrames(Scene* scene) {
    // The frame is 32 points wide: 15 at each side keep their size, and the 2 between them
    // stretch. The third frame below is left at its own size.
    const Rect center{15, 15, 2, 2};
    NineSlice* wide = put(scene, NineSlice::create("frame.png", {}, center), 90, 300);
    wide->setContentSize({150, 50});
    NineSlice* small = put(scene, NineSlice::create("frame.png", {}, center), 200, 300);
    small->setContentSize({40, 50});
    small->setOpacity(140);
    put(scene, NineSlice::create("frame.png", {}, center), 260, 300);
    caption(scene, "one frame, three sizes", 90, 300);
}

void addGauges(Scene* scene) {
    put(scene, Sprite::create("track.png"), 80, 255);
    ProgressTimer* bar = put(scene, ProgressTimer::create(Sprite::create("progress.png")), 80, 255);
    // Grows in width only, from the left: 65 of 100 is 78 of the 120 points.
    bar->setMidpoint({0, 0});
    bar->setBarChangeRate({1, 0});
    bar->setPercentage(65);

    Slider* slider = put(scene, Slider::create("track.png", "progress.png", "coin.png"), 80, 215);
    slider->getThumb()->setScale(0.6f);
    slider->setMaximumValue(10);
    slider->setValue(4);

    for (const auto& [x, share] : {std::pair{190.0f, 70.0f}, std::pair{265.0f, 20.0f}}) {
        // One hand stays at the top, where the ring begins, and the other is turned to where it
        // ends. One part in a hundred is 3.6 degrees, so 70 gives 252 and 20 gives 72.
        put(scene, Sprite::create("hand.png"), x, 230);
        ProgressTimer* ring = put(scene, ProgressTimer::create(Sprite::create("ring.png")), x, 230);
        ring->setType(ProgressTimer::Type::Radial);
        ring->setPercentage(share);
        put(scene, Sprite::create("hand.png"), x, 230)->setRotation(3.6f * share);
    }
}

void addButtons(Scene* scene) {
    // Makes the three pictures of a button, for idle, pressed and disabled, from the same frame in
    // different tints. The caption is a child of the item, in the middle of its 90 x 40 points.
    const auto button = [](const char* text, bool isSelected, bool isEnabled) {
        NineSlice* images[3];
        const Color3 colors[] = {kWhite, {255, 170, 120}, {120, 120, 120}};
        for (int i = 0; i < 3; ++i) {
            images[i] = NineSlice::create("frame.png", {}, {15, 15, 2, 2});
            images[i]->setContentSize({90, 40});
            images[i]->setColor(colors[i]);
        }
        ImageMenuItem* item = ImageMenuItem::create(images[0], images[1], images[2]);
        caption(item, text, 45, 20);
        item->setEnabled(isEnabled);
        if (isSelected) {
            // Called by hand, so that the pressed look shows without a touch.
            item->selected();
        }
        return item;
    };
    Menu* menu = Menu::create({button("idle", false, true), button("pressed", true, true),
                               button("disabled", false, false)});
    menu->alignItemsHorizontally(8);
    put(scene, menu, 160, 160);

    for (int i = 0; i < 2; ++i) {
        EditBox* box =
            EditBox::create({140, 32}, NineSlice::create("frame.png", {}, {15, 15, 2, 2}));
        put(scene, box, 85.0f + 150 * i, 105);
        box->setFont("", 14);
        box->setPlaceHolder("Your name");
        box->setText(i == 0 ? "" : "キャプテン");
    }
}

void addScrollView(Scene* scene) {
    ZoomScrollView* view = ZoomScrollView::create({300, 60});
    view->setContentSize({600, 60});
    view->getContainer()->addChild(ColorLayer::create({0, 0, 0, 90}, {600, 60}));
    for (int i = 0; i < 12; ++i) {
        // Twelve pictures, 50 points apart, fill the 600 of the content exactly; every third one
        // is a flag.
        put(view->getContainer(), Sprite::create(i % 3 ? "coin.png" : "flag.png"), 25.0f + i * 50,
            30);
    }
    // Moves the content 60 points to the left, so the view starts within the second picture.
    view->setContentOffset({-60, 0});
    put(scene, view, 10, 16);
}

}  // namespace

Scene* gallery::pictures() {
    Scene* scene = newPage("Pictures");
    addSprites(scene);
    addBatch(scene);
    addBlending(scene);
    addClipping(scene);
    return scene;
}

Scene* gallery::controls() {
    Scene* scene = newPage("Texts and controls");
    addTexts(scene);
    addFrames(scene);
    addGauges(scene);
    addButtons(scene);
    addScrollView(scene);
    return scene;
}

Scene* gallery::depth() {
    // Static because the director gets only its address and uses it when the page is drawn, long
    // after this function has returned.
    static SeaCamera camera;
    Director::instance().setProjectionDelegate(&camera);
    Scene* scene = newPage("Depth");
    // Adds a switch at this place in the order of drawing; it takes effect when the page is
    // visited, not here.
    const auto choose = [&](Projection projection) {
        scene->addChild(autoreleased(Ref<Node>::adopt(new ProjectionSwitch(projection))));
    };
    // A card for every lean, in the projection that looks flat for flat nodes.
    for (int i = 0; i < 4; ++i) {
        Sprite* card = put(scene, Sprite::create("flag.png"), 52.0f + 72 * i, 390);
        card->setScale(1.2f);
        // The first card is not turned at all, for comparison; the last leans by 1.2 and 0.45
        // radians.
        card->setCamera(Matrix::rotationX(0.4f * static_cast<float>(i)) *
                        Matrix::rotationY(0.15f * static_cast<float>(i)));
    }
    choose(Projection::Custom);
    TileMap* sea = TileMap::create("tests/engine/pictures/sea.tmx");
    put(scene, sea, -256, -200)->setScale(2);
    Sprite* island = put(scene, Sprite::create("coin.png"), 0, 120);
    // 1.0471976 is a third of pi, so the coin is tipped up by 60 degrees out of the plane of the
    // sea.
    island->setCamera(Matrix::rotationX(1.0471976f) * Matrix::scaling(2.55f, 2.55f, 2.55f));
    // Without this the caption would be placed in the space of the sea instead of on the page.
    choose(Projection::Flat);
    caption(scene, "a sea of tiles, seen from the ship", 160, 60);
    // The projection stays set into the next frame, where background, title and cards come before
    // the first switch and need this one.
    choose(Projection::Perspective);
    return scene;
}
