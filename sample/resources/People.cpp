/*
 * Draws people from parts that are described once and coloured for each person. The constructor
 * reads the parts and makes a list of pieces for a person; paint chooses a picture by the name,
 * and place puts a person at a given spot. Both end in draw, which turns the limbs by a Pose and
 * moves the result to the canvas by a View. A person with a sign is shown by paint as that sign
 * instead of the pieces. Positions are in the units of the descriptions until draw scales them to
 * pixels.
 */
#include "sample/resources/People.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <numbers>
#include <sstream>

#include "sample/resources/TableFile.h"

using engine::Point;

namespace {

// In the descriptions of the parts a person looks at us, 320 wide.
constexpr float kMiddle = 160;
// The body shrinks towards this point, so head and body stay joined at any size.
constexpr Point kNeck{kMiddle, 250};
// Height of the soles before the body shrinks: with a body of 0.85 they are at 250 + 536 * 0.85 =
// 705.6.
constexpr float kSoles = 786;

// Turns clockwise.
Point turned(Point point, Point around, float degrees) {
    // As y grows downwards, a point to the right of the centre goes below it with 90 degrees.
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    const Point way = point - around;
    return {around.x + way.x * std::cos(angle) - way.y * std::sin(angle),
            around.y + way.x * std::sin(angle) + way.y * std::cos(angle)};
}

// The left shoulder at x = 98 gives the right one at 222.
Point mirrored(Point point) {
    return {2 * kMiddle - point.x, point.y};
}

// The number and what follows it: "character_0003_t1.png" gives 3 and "t1".
std::pair<int, std::string> readName(const std::string& name) {
    // The name must have a digit, which isShownBy tests before it calls this.
    const size_t digits = name.find_first_of("0123456789");
    const size_t end = std::min(name.find('_', digits), name.find('.', digits));
    // atoi stops at the first character that is no digit. Without a dot the second part runs to
    // the end of the name.
    return {std::atoi(name.c_str() + digits),
            name[end] == '_' ? name.substr(end + 1, name.find('.') - end - 1) : ""};
}

}  // namespace

// Angles of the limbs, whose hands and feet go outwards with larger ones.
struct People::Pose {
    // Degrees. Left is the left side of the picture, and draw negates the angles of the right side
    // so that both sides open outwards.
    float leftArm = 6;
    float rightArm = 6;
    // Turns the tool in the hand, in addition to the right arm that carries it.
    float tool = 0;
    float leftLeg = 0;
    float rightLeg = 0;
    // Turns the whole figure around its soles, clockwise if positive.
    float lean = 0;
};

// Scale is pixels for a unit of the descriptions, and soles is the place on the canvas where the
// feet stand.
struct People::View {
    float scale = 1;
    Point soles;
    // How large the body is beside its head.
    float body = 0.85f;
    bool hasTool = true;
    bool hasShadow = false;
};

People::People(const std::filesystem::path& folder, const SignSheet& signs) : m_signs(signs) {
    struct Line {
        std::string words;
        bool isCurve;
        bool isDouble;
    };
    std::map<std::string, std::vector<Line>> parts;
    std::ifstream file(folder / "parts.txt");
    std::string part;
    for (std::string text; std::getline(file, text);) {
        std::istringstream line(text);
        std::string word;
        line >> word;
        if (word == "part") {
            line >> part;
        } else if (!word.empty() && !word.starts_with('#')) {
            // A keyword that ends in "s" asks for a mirrored twin as well. What follows the
            // keyword is kept as text because its colours are known only with the person.
            parts[part].push_back({text.substr(text.find(word) + word.size()),
                                   word.starts_with("curve"), word.ends_with('s')});
        }
    }
    // The beginning of a part's name tells how it moves; a name that fits none of these belongs to
    // the head.
    const std::pair<const char*, Limb> limbs[] = {{"arm", Limb::Arm},
                                                  {"leg", Limb::Leg},
                                                  {"tool", Limb::Tool},
                                                  {"body", Limb::Body},
                                                  {"shadow", Limb::Shadow}};
    for (const TableFile::Row& row : TableFile::read(folder / "people.tsv")) {
        Palette colours;
        for (const char* name : {"skin", "hair", "eyes", "coat", "cloth", "trim", "hat"}) {
            if (!row.text(name).empty()) {
                colours[name] = readColour(row.text(name));
            }
        }
        Person& person = m_people[row.number("number")];
        person.sign = row.text("sign");
        person.ground = readColour(row.text("ground"));
        std::istringstream names(row.text("parts"));
        for (std::string name; names >> name;) {
            const auto* const limb = std::ranges::find_if(
                limbs, [&](const auto& limb) { return name.starts_with(limb.first); });
            for (const Line& line : parts[name]) {
                std::istringstream words(line.words);
                // The shape is read anew for each person, since names such as "coat" stand for
                // that person's colours.
                Piece piece{.limb = limb == std::end(limbs) ? Limb::Head : limb->second,
                            .shape = readShape(words, line.isCurve, colours)};
                // Stores a copy, so the changes below affect the twin alone. The order of the
                // pieces is the order of drawing.
                person.pieces.push_back(piece);
                if (line.isDouble) {
                    piece.isRight = true;
                    std::ranges::transform(piece.shape.corners, piece.shape.corners.begin(),
                                           mirrored);
                    person.pieces.push_back(std::move(piece));
                }
            }
        }
    }
}

// Tells whether paint should be asked for a name: figures with any ending, characters with one of
// the views listed.
bool People::isShownBy(const std::string& name) {
    static constexpr std::array kViews{"c1", "c1_large", "c2", "f", "q", "r", "r2", "t1"};
    if (!name.starts_with("character_") && !name.starts_with("figure_")) {
        return false;
    }
    // Stands in empty places.
    constexpr const char* kNobody = "character_9999_t1";
    const size_t digit = name.find('_') + 1;
    // The digit is tested before readName runs, which relies on it.
    return !name.starts_with(kNobody) && name[digit] >= '0' && name[digit] <= '9' &&
           (name.starts_with("figure_") || std::ranges::count(kViews, readName(name).second));
}

void People::paint(Canvas& canvas, const std::string& name) const {
    const auto [number, view] = readName(name);
    const auto known = m_people.find(number);
    // Strangers look like one of the crew.
    constexpr int kCrew = 12;
    // The remainder plus 1 lies between 1 and 12, so these numbers must be in people.tsv. Number
    // 25, if unknown, looks like number 2.
    const Person& person =
        known == m_people.end() ? m_people.at(number % kCrew + 1) : known->second;
    // A crew's window to its enemy shows the right half of this one.
    const bool isEnemy = number > 100 && number <= 112;
    // A canvas of 300 by 200 gives 100, and the person stands in the right 200 pixels.
    const int left = isEnemy && view == "c2" ? canvas.width() - canvas.height() : 0;
    const Cell whole{left, 0, canvas.width() - left, canvas.height()};
    if (name.starts_with("figure_")) {
        paintPoses(canvas, person);
    } else if (view == "t1" || view == "q") {
        paintIcon(canvas, person);
    } else if (view.starts_with('r')) {
        paintBust(canvas, person);
    } else if (!person.sign.empty()) {
        // Screens cut out the heads of the small ones: it fills that place.
        const Cell head{0, canvas.height() / 4, canvas.width(), canvas.width()};
        m_signs.draw(canvas, person.sign, view == "f" ? head : whole);
    } else {
        const auto width = static_cast<float>(whole.width);
        const Point soles{static_cast<float>(left) + width / 2,
                          static_cast<float>(whole.height) * 0.985f};
        if (view == "f") {
            // The head lies in the middle, where small windows show it.
            draw(canvas, person, {}, {width / (2 * kMiddle), soles, 0.62f, false, true});
        } else {
            constexpr float kBody = 0.85f;
            // The 8 units are free space above the head's part of the description: its y = 0 comes
            // to lie that far below the upper edge.
            const float size = kNeck.y + (kSoles - kNeck.y) * kBody + 8;
            draw(canvas, person, {}, {soles.y / size, soles, kBody, true, true});
        }
    }
}

// An unknown number throws here, while paint would choose one of the crew.
void People::place(Canvas& canvas, int number, float scale, Point soles) const {
    draw(canvas, m_people.at(number), {}, {.scale = scale, .soles = soles});
}

void People::paintIcon(Canvas& canvas, const Person& person) const {
    const auto side = static_cast<float>(std::min(canvas.width(), canvas.height()));
    const float radius = side * 0.16f;
    canvas.panel(0, 0, mix(person.ground, kWhite, 0.45f), person.ground);
    if (person.sign.empty()) {
        constexpr float kShown = 272;
        constexpr float kBody = 0.75f;
        const float scale = side / kShown;
        const float soles = kNeck.y + (kSoles - kNeck.y) * kBody;
        const float middle = static_cast<float>(canvas.width()) / 2;
        // A side of 136 gives a scale of 0.5 and soles at y = 329, far below the edge. So the
        // picture ends a little under the neck, which is at 250.
        draw(canvas, person, {}, {scale, {middle, (soles + 6) * scale}, kBody, false});
    } else {
        const int margin = canvas.width() / 10;
        m_signs.draw(canvas, person.sign,
                     {margin, margin, canvas.width() - 2 * margin, canvas.height() - 2 * margin});
    }
    // Comes last, to lie over whatever reaches the edge.
    canvas.frame(3, radius, kInk);
}

// The whole head lies around the middle, where small windows show it.
void People::paintBust(Canvas& canvas, const Person& person) const {
    constexpr int kSign = 160;
    if (!person.sign.empty()) {
        m_signs.draw(canvas, person.sign,
                     {(canvas.width() - kSign) / 2, (canvas.height() - kSign) / 2, kSign, kSign});
        return;
    }
    constexpr float kScale = 0.5f;
    constexpr float kBody = 0.8f;
    constexpr float kFace = 190;
    // Distance from the height that goes to the middle of the canvas down to the soles: 250 + 536
    // * 0.8 - 190 = 488.8 units, or 244.4 pixels at this scale.
    const float toSoles = kNeck.y + (kSoles - kNeck.y) * kBody - kFace;
    const Point middle{static_cast<float>(canvas.width()) / 2,
                       static_cast<float>(canvas.height()) / 2};
    draw(canvas, person, {}, {kScale, middle + Point{0, toSoles * kScale}, kBody, false});
}

// Fills a sheet of two rows with four poses each, in the order of the list. A person with a sign
// gets one picture over the whole sheet instead.
void People::paintPoses(Canvas& canvas, const Person& person) const {
    constexpr std::array<Pose, 8> kPoses{{
        {},
        {.leftArm = 30, .rightArm = 20, .leftLeg = 24, .rightLeg = 24, .lean = 6},
        {.leftArm = -16, .rightArm = -10, .leftLeg = -12, .rightLeg = -12, .lean = 6},
        {.leftArm = 20, .rightArm = 160, .tool = 60, .leftLeg = 8, .rightLeg = 14, .lean = -10},
        {.leftArm = 46, .rightArm = 76, .tool = 92, .leftLeg = 26, .rightLeg = 26, .lean = 14},
        {.leftArm = 66, .rightArm = 66, .leftLeg = 4, .rightLeg = 16, .lean = -18},
        {.leftArm = -14, .rightArm = -8, .leftLeg = 14, .rightLeg = 4, .lean = 16},
        {.leftArm = 150, .rightArm = 150, .tool = 40, .leftLeg = 8, .rightLeg = 8},
    }};
    constexpr size_t kColumns = 4;
    constexpr int kRim = 3;
    if (!person.sign.empty()) {
        // Those of the font look to the left.
        m_signs.draw(canvas, person.sign,
                     {kRim, kRim, canvas.width() - 2 * kRim, canvas.height() - 2 * kRim}, true);
    } else {
        constexpr float kBody = 0.44f;
        const float size = kNeck.y + (kSoles - kNeck.y) * kBody;
        const float width = static_cast<float>(canvas.width()) / kColumns;
        const float height = static_cast<float>(canvas.height() * kColumns) / kPoses.size();
        for (size_t i = 0; i < kPoses.size(); ++i) {
            const auto column = static_cast<float>(i % kColumns);
            const auto row = static_cast<float>(i / kColumns);
            // On a sheet of 400 by 300 a cell is 100 by 150 and the first soles stand at 50,147. A
            // standing figure takes four fifths of the height, which leaves space above it.
            draw(canvas, person, kPoses[i],
                 {height * 0.8f / size,
                  {(column + 0.5f) * width, (row + 1) * height - kRim},
                  kBody});
        }
    }
    canvas.rim(kRim, kWhite);
}

// A corner passes through four steps: the turn of its limb, the shrinking of the body towards the
// neck, the lean around the soles, and scale and place on the canvas. The angles belong to
// unshrunk limbs, so the joints here are those of the descriptions.
void People::draw(Canvas& canvas, const Person& person, const Pose& pose, const View& view) {
    constexpr Point kShoulder{98, 276};
    constexpr Point kHip{138, 540};
    constexpr Point kHand{252, 464};
    const auto limb = [&](const Piece& piece, Point point) {
        switch (piece.limb) {
        // Leaves before the shrinking, so the head keeps its size beside a smaller body.
        case Limb::Head: return point;
        case Limb::Body:
        case Limb::Shadow: break;
        case Limb::Tool:
            // First around the hand, then with the arm around the right shoulder. The other way
            // round the hand would no longer be at kHand.
            point = turned(turned(point, kHand, pose.tool), mirrored(kShoulder), -pose.rightArm);
            break;
        case Limb::Arm:
            point = piece.isRight ? turned(point, mirrored(kShoulder), -pose.rightArm)
                                  : turned(point, kShoulder, pose.leftArm);
            break;
        case Limb::Leg:
            point = piece.isRight ? turned(point, mirrored(kHip), -pose.rightLeg)
                                  : turned(point, kHip, pose.leftLeg);
            break;
        }
        return kNeck + (point - kNeck) * view.body;
    };
    // The soles shrink with the body; otherwise the figure would float above its place.
    const Point soles{kMiddle, kNeck.y + (kSoles - kNeck.y) * view.body};
    for (const Piece& piece : person.pieces) {
        if ((piece.limb == Limb::Tool && !view.hasTool) ||
            (piece.limb == Limb::Shadow && !view.hasShadow)) {
            continue;
        }
        std::vector<Point> corners;
        for (const Point corner : piece.shape.corners) {
            const Point place = turned(limb(piece, corner), soles, pose.lean);
            // The soles land exactly on the view's soles, whatever the scale or the lean.
            corners.push_back(view.soles + (place - soles) * view.scale);
        }
        canvas.polygon(corners, piece.shape.top, piece.shape.bottom, piece.shape.alpha);
    }
}
