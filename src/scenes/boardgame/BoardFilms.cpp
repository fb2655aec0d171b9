/*
 * Builds the number films of the board and chains them. A number is split into decimal digits, a
 * picture for each digit takes the place of a placeholder in the film, and the count of places
 * picks the film's file. The films run through play, which removes the player at its end and then
 * calls back, so that the callback of one film can start the next. Points with a factor go from
 * countPoints to multiply, which shows the factor and then the sum.
 */
#include "scenes/boardgame/BoardFilms.h"

#include <cmath>

#include "framework/core/TextFormat.h"
#include "framework/core/WeakPointer.h"

namespace {

std::string zeros(size_t count) {
    return std::string(count, '0');
}

// The digits of a decimal number. A float's 1.3 is a little less than that, so something is added.
struct Digits {
    // Cuts to hundredths and drops the sign. The float 1.3 times 100 is about 129.999995; the
    // added 0.001 lifts it over 130, so whole is 1, tenths 3 and rest 0. Without it 1.29 would be
    // shown.
    explicit Digits(double value) {
        const auto hundredths = static_cast<int64_t>(std::abs(value) * 100 + 0.001);
        whole = hundredths / 100;
        tenths = static_cast<int>(hundredths / 10 % 10);
        rest = static_cast<int>(hundredths % 10);
    }

    int64_t whole = 0;
    int tenths = 0;
    int rest = 0;
};

// "placeholder" names the picture that stands for a place, the lowest first.
template <class Placeholder>
void addDigits(RZSSTextureChangeData& changes, int64_t number, const char* picture,
               const Placeholder& placeholder) {
    // The loop runs at least once, so that 0 still gets a digit. 305 gives 5 for place 0, 0 for
    // place 1 and 3 for place 2. The number must not be negative, or the remainder would be too.
    size_t place = 0;
    do {
        changes.emplace_back(placeholder(place++),
                             formatText(picture, static_cast<int>(number % 10)));
        number /= 10;
    } while (number > 0);
}

struct PointFilm {
    std::string file;
    RZSSTextureChangeData changes;
};

PointFilm pointFilm(int64_t points) {
    PointFilm film;
    addDigits(film.changes, points, "treasurepoint_number_%02d.png",
              [](size_t place) { return "treasurepoint_number_m_1" + zeros(place) + ".png"; });
    // There is one change for a digit, so their count is the number of places: 120 points play
    // "treasurepoint_number_m_000_anime_1.ssd".
    film.file = "treasurepoint_number_m_" + zeros(film.changes.size()) + "_anime_1.ssd";
    return film;
}

PointFilm factorFilm(double factor) {
    const Digits digits(factor);
    PointFilm film;
    const char* const picture = "treasurepoint_number_bonus%02d.png";
    addDigits(film.changes, digits.whole, picture,
              [](size_t place) { return "treasurepoint_number_bonus_1" + zeros(place) + ".png"; });
    // Counted before the decimals join the same list, as the file name needs the two counts apart.
    const size_t wholePlaces = film.changes.size();
    // A factor has at least one decimal here: 2 is shown as 2.0 and plays
    // "..._bonus_010_anime_1.ssd", while 1.25 plays "..._bonus_0100_anime_1.ssd".
    const size_t decimals = digits.rest != 0 ? 2 : 1;
    film.changes.emplace_back("treasurepoint_number_bonus_01.png",
                              formatText(picture, digits.tenths));
    if (decimals == 2) {
        film.changes.emplace_back("treasurepoint_number_bonus_001.png",
                                  formatText(picture, digits.rest));
    }
    film.file =
        "treasurepoint_number_bonus_" + zeros(wholePlaces) + "1" + zeros(decimals) + "_anime_1.ssd";
    return film;
}

// With up to two decimals. Before them there is room for one digit.
std::string addSmallNumber(RZSSTextureChangeData& changes, const Digits& digits, size_t decimals,
                           const std::string& placeholder, const std::string& picture) {
    // Brings the whole part down to its first digit, so that each entry of values is a single
    // digit with a picture of its own.
    int first = static_cast<int>(digits.whole);
    while (first >= 10) {
        first /= 10;
    }
    const int values[] = {first, digits.tenths, digits.rest};
    for (size_t place = 0; place <= decimals; ++place) {
        changes.emplace_back(placeholder + zeros(place) + "1.png",
                             picture + formatText("%02d.png", values[place]));
    }
    // 1.5 with one decimal ends in "010_anime_1.ssd" and fills the placeholders ending in "1.png"
    // and "01.png". Without decimals the end is "0_anime_1.ssd".
    return "0" + (decimals > 0 ? "1" + zeros(decimals) : std::string()) + "_anime_1.ssd";
}

constexpr engine::Point kPointPlace{0, 40};
// The mark at which the film of a number waits for its factor.
constexpr const char* kStandsStill = "tresure_bonus_disp";

// Shows the factor over a number that stands still, or after it, and puts the sum in its place.
// What the factor's film has no mark for happens at its end.
void multiply(engine::Node* ship, RZSSPlayer* first, double factor, int64_t sum,
              const BoardFilms::Done& done) {
    constexpr engine::Point kFactorPlace{0, 60};
    // Both callbacks below share this holder: showSum puts the player of the sum into it and goOn
    // sets that player going. It is weak because films remove themselves at their end.
    const auto number = std::make_shared<WeakPointer<RZSSPlayer>>(first);
    // Comes from the mark in the factor's film and again through goOn. The flag is shared by the
    // copies of this lambda, so the sum is put up once.
    const auto showSum = [=, isShown = std::make_shared<bool>(false)] {
        if (std::exchange(*isShown, true)) {
            return;
        }
        if (RZSSPlayer* const before = number->get()) {
            before->removeFromParent();
        }
        const PointFilm film = pointFilm(sum);
        RZSSPlayer* const last = BoardFilms::play(ship, film.file, kPointPlace, done, film.changes);
        if (last) {
            // The sum waits at the mark until goOn plays it on to its end, where "done" is called.
            // A negative frame number becomes 0, the first frame.
            last->specifyFrame(std::max(last->getFrameNoOfTag(kStandsStill), 0));
            last->pause();
        }
        *number = last;
    };
    // May run at the "start_fade_out" mark and once more at the end of the factor's film. By then
    // the film of the sum may be gone, and the weak pointer gives null.
    const auto goOn = [=] {
        showSum();
        if (RZSSPlayer* const last = number->get()) {
            last->play();
        }
    };
    const PointFilm film = factorFilm(factor);
    if (RZSSPlayer* const times =
            BoardFilms::play(ship, film.file, kFactorPlace, goOn, film.changes)) {
        times->setCallbackWithTag("point_after_bonus_disp",
                                  [showSum](engine::Node*) { showSum(); });
        times->setCallbackWithTag("start_fade_out", [goOn](engine::Node*) { goOn(); });
    }
}

void showStaminaShare(engine::Node* ship, double share, BoardFilms::Done done) {
    RZSSTextureChangeData changes;
    // A share of 0.3 becomes 30, two digits, and plays "foodspot_number_effect_00_anime_1.ssd".
    // The placeholders start at one zero here, hence place + 1.
    addDigits(changes, static_cast<int64_t>(share * 100 + 0.001), "foodspot_number%02d.png",
              [](size_t place) { return "foodspot_number_" + zeros(place + 1) + ".png"; });
    BoardFilms::play(ship, "foodspot_number_effect_" + zeros(changes.size()) + "_anime_1.ssd",
                     {0, 60}, std::move(done), changes);
}

// What a buff or debuff is worth.
void showEffect(engine::Node* ship, const BoardSpot& spot, int status, BoardFilms::Done done) {
    const bool isBuff = spot.kind == SpotKind::Buff;
    const std::string word = isBuff ? "spot_number_buff" : "spot_number_debuff";
    // Statuses from ATTACK to HEALING work by the coefficient and show at least one decimal, 2 as
    // 2.0. The others show the plain value, with decimals just where it has them.
    const bool isFactor = status >= BoardEffect::ATTACK && status <= BoardEffect::HEALING;
    const Digits digits(isFactor ? spot.coefficient : spot.value);
    const size_t decimals = digits.rest != 0 ? 2 : digits.tenths != 0 || isFactor ? 1 : 0;
    RZSSTextureChangeData changes;
    const std::string end = addSmallNumber(changes, digits, decimals, "spot_number_dummy_", word);
    if (decimals > 0) {
        changes.emplace_back("spot_number_dummy_period_00.png", word + "_period.png");
    }
    // Chooses the picture of the sign: 1 for a factor, 0 when there is no status, 2 for the value
    // of a buff and 3 for that of a debuff.
    const int sign = isFactor ? 1 : status == BoardEffect::NONE ? 0 : isBuff ? 2 : 3;
    changes.emplace_back("spot_number_dummy_dial_00.png", word + formatText("_dial%d.png", sign));
    changes.emplace_back("spot_number_dummy_effect_00.png",
                         word + formatText("_effect_%02d.png", status));
    BoardFilms::play(ship, "spot_number_buff_debuff_effect_" + end, {0, 80}, std::move(done),
                     changes);
}

// By what factor bosses give more points now.
void showTrigger(engine::Node* ship, double factor, BoardFilms::Done done) {
    // The film has room for one digit before the period. Without the limit addSmallNumber would
    // turn 12.5 into 1.5; with it 9.9 is shown.
    const Digits digits(std::min(factor, 9.9));
    const size_t decimals = digits.rest != 0 ? 2 : digits.tenths != 0 ? 1 : 0;
    RZSSTextureChangeData changes;
    const std::string end = addSmallNumber(
        changes, digits, decimals, "treasurepoint_up_number_dummy_", "treasurepoint_up_number");
    BoardFilms::play(ship, "treasurepoint_up_number_effect_" + end, {0, 80}, std::move(done),
                     changes);
}

}  // namespace

RZSSPlayer* BoardFilms::play(engine::Node* parent, const std::string& file,
                             const engine::Point& place, Done done,
                             const RZSSTextureChangeData& changes) {
    RZSSPlayer* const player = RZSSPlayer::create(file, 1, changes);
    if (player) {
        player->setPosition(place);
        parent->addChild(player, 10);
    }
    playToEnd(player, [done = std::move(done)](engine::Node* ended) {
        // Removing the player may drop its last owner, and with it this very lambda. The reference
        // keeps both until "done" has run.
        const engine::Ref<engine::Node> kept(ended);
        if (ended) {
            ended->removeFromParent();
        }
        done();
    });
    return player;
}

RZSSPlayer* BoardFilms::playOver(engine::Node* screen, const std::string& file, Done done,
                                 const engine::Point& place) {
    // A node of its own lifts the film to DEPTH, since play adds its player at depth 10 of
    // whatever parent it gets. It joins the screen before play starts, so the callback finds it in
    // place whenever it comes.
    engine::Node* const above = engine::Node::create();
    screen->addChild(above, DEPTH);
    return play(above, file, place, [above, done = std::move(done)] {
        above->removeFromParent();
        done();
    });
}

// The sum is passed in, not worked out: for 100, 1.5 and 150 the films show 100, then the factor
// 1.5, then 150. Without a factor above 1 the first number plays through and "done" follows it.
// Otherwise "done" travels on through multiply to the film of the sum.
void BoardFilms::countPoints(engine::Node* ship, int64_t first, double factor, int64_t sum,
                             Done done) {
    const PointFilm film = pointFilm(first);
    if (factor <= 1) {
        play(ship, film.file, kPointPlace, std::move(done), film.changes);
        return;
    }
    // This end callback serves a film that never reaches the mark. The number is gone by then, so
    // multiply gets no player to replace.
    RZSSPlayer* const number = play(
        ship, film.file, kPointPlace, [=] { multiply(ship, nullptr, factor, sum, done); },
        film.changes);
    if (number) {
        number->setCallbackWithTag(kStandsStill, [=](engine::Node*) {
            number->pause();
            // A late frame may reach both the mark and the end; the factor must come only once.
            number->setCallbackForEndOfAnimation({});
            multiply(ship, number, factor, sum, done);
        });
    }
}

// Plays nothing itself: the film starts when the returned function is called. The spot and the
// figures of the play are copied now, so later changes to the play don't alter the film. The ship
// is held as a bare pointer and must still exist at that time.
BoardFilms::Done BoardFilms::filmOfSpot(engine::Node* ship, const BoardSpot& spot,
                                        const BoardPlay& play, const Done& done) {
    switch (spot.kind) {
    case SpotKind::Stamina:
        return [=, share = play.pointCoefficient] { showStaminaShare(ship, share, done); };
    case SpotKind::Buff:
    case SpotKind::Debuff:
        return [=, status = play.pendingStatus] { showEffect(ship, spot, status, done); };
    case SpotKind::IntruderCalled:
        return [=, factor = play.intruder.pendingTrigger] { showTrigger(ship, factor, done); };
    default: return done;
    }
}
