#pragma once

#include <string>

#include "text/PerLanguage.h"

// The records of the text tables. Each screen has its table in a header of its own, made from
// text/texts.tsv: text/common.h holds rzresource::common::CLOSE.
namespace rzresource {

struct Resource {
    constexpr explicit Resource(const char* japanese) : text(japanese) {}

    // The text in the current language, never null.
    const char* get() const { return text.current() ? text.current() : ""; }
    // Lets a record stand where a text is asked for.
    operator std::string() const { return get(); }

    PerLanguage<const char*> text;
};

struct StringResource : Resource {
    using Resource::Resource;
};

// The texts name a picture.
struct ImageResource : Resource {
    using Resource::Resource;
};

// The texts name a sprite animation.
struct AnimationResource : Resource {
    using Resource::Resource;
};

// A speech balloon of the tutorials.
struct TutorialPopupResource : Resource {
    enum CHARACTER_TYPE : int {
        DOVREL_NORMAL,
        DOVREL_SUCCESS,
        DOVREL_FAILED,
        TEODRA_NORMAL,
        NO_CHARACTER,
        TAVIRO,
        QUENNA_NORMAL,
        QUENNA_SMILE,
        QUENNA_ANGRY,
        MORVATH,
        VINCLA_EXCHANGE_GUIDE,
        AMBROST_NORMAL,
        BRENNAR_NORMAL,
        PELLAM_NORMAL,
        SELVANE_NORMAL,
        SELVANE_SUCCESS,
        SELVANE_FAILED,
    };
    // The balloon rests at its point, or 150 points below.
    enum POPUP : int { POPUP_STAYS, POPUP_MOVES_DOWN };

    struct Balloon {
        CHARACTER_TYPE characterType = DOVREL_NORMAL;
        POPUP popup = POPUP_STAYS;
        int x = 0;
        int y = 0;
    };

    constexpr TutorialPopupResource(const char* japanese, int characterType, int popup, int x,
                                    int y)
        : Resource(japanese), balloon({CHARACTER_TYPE(characterType), POPUP(popup), x, y}) {}

    PerLanguage<Balloon> balloon;
};

// An arrow that points to something.
struct TutorialArrowResource : Resource {
    struct Arrow {
        int x = 0;
        int y = 0;
        int angle = 0;     // degrees, counter-clockwise from the right
        int distance = 0;  // between the point and the arrow
    };

    constexpr TutorialArrowResource(int x, int y, int angle, int distance)
        : Resource(nullptr), arrow({x, y, angle, distance}) {}

    PerLanguage<Arrow> arrow;
};

// A number shown in a bitmap font; the text is its format.
struct RZLabelAtlasResource : Resource {
    static constexpr int NO_FONT_TYPE = 68;

    constexpr RZLabelAtlasResource(const char* japanese, int fontType)
        : Resource(japanese), fontType(fontType, NO_FONT_TYPE) {}

    PerLanguage<int> fontType;
};

// A font's face; the file is null where the font has none of its own.
struct FontResource : Resource {
    constexpr FontResource(const char* japanese, const char* file)
        : Resource(japanese), fontFile(file) {}

    const char* getFontFile() const { return fontFile.current() ? fontFile.current() : ""; }

    PerLanguage<const char*> fontFile;
};

}  // namespace rzresource
