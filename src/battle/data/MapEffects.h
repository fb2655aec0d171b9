/*
 * Defines records that are filled from the server's JSON and written to saves through lists of
 * fields. MapShake, Background, MapEffect and SupportBuff have a read() besides, because some of
 * their values must be worked out; CharacterBoost and MapGameEffect get by with the list. A
 * MapEffect owns one part that loops and one for the end of a turn, and both carry a MapShake and
 * skill effects. A field named without a key is filled by read() or by other code, except for
 * Arguments, which take the whole object.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "battle/data/SkillData.h"

// What the place of a battle, the board game and supporters from outside bring along.
namespace Quest {

struct MapShake {
    int type = 0;
    int frame = 0;
    // Has a key of its own beside frame. A plain number under "frames" leaves this empty, as only
    // an array counts.
    std::vector<int> frames;
    int w = 0;
    int h = 0;
    bool fade = false;
    int intervalFrame = 0;
    std::vector<int> intervalFrames;
    std::vector<int> waves;
    std::vector<std::string> exceptTargets;

    void read(yajl_val object);

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.type, "type");
        field(self.frame, "frame");
        field(self.frames, "frames");
        field(self.w, "w");
        field(self.h, "h");
        // Has no key here because MapShake::read() turns a number into the flag; the entry keeps
        // its place in saves.
        field(self.fade);
        field(self.intervalFrame, "interval_frame");
        field(self.intervalFrames, "interval_frames");
        field(self.waves, "waves");
        field(self.exceptTargets, "except_targets");
    }
};

struct Background {
    std::vector<std::string> fileList;
    std::vector<int> transitionTypes;
    bool scrollDistantView = false;
    bool scrollRepeatView = false;
    float scroll = 0;
    // By wave.
    std::map<int, float> scrollOpts;
    MapShake shake;

    void read(yajl_val object);

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.fileList, "file_list");
        field(self.transitionTypes, "transition_type");
        // The path reaches into the "scroll" object, where the speed below is called "scroll" once
        // more.
        field(self.scrollDistantView, "scroll/scroll_distant_view");
        field(self.scrollRepeatView, "scroll/scroll_repeat_view");
        field(self.scroll, "scroll/scroll");
        // Built by Background::read() from a list of pairs, which a single key cannot describe.
        field(self.scrollOpts);
        field(self.shake, "effects/shake");
    }
};

// What a map does all the time, or at the end of each turn.
struct MapEffectPart {
    // Copied from the MapEffect that owns the part, so that each part can be used without its
    // owner.
    int mapType = 0;
    // 1 for a shake, 2 for an animation, 3 for both.
    int effectFlags = 0;
    std::string ssdFileName;
    std::string pngFileName;
    // A type of 0 counts as no shake when effectFlags is worked out.
    MapShake shake;
    std::vector<SkillEffect> effects;

    // Needs two pieces of a file name, so readValue() cannot call it for a part; MapEffect::read()
    // does.
    void read(yajl_val object, const char* fileNameStart, const char* fileNameMiddle);
};

// Adds no data to the base. It has a type of its own because its list of fields differs from that
// of MapTurnEffect.
struct MapLoopEffect : MapEffectPart {
    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.mapType);
        field(self.effectFlags);
        field(self.ssdFileName);
        field(self.pngFileName);
        field(self.shake, "shake");
        field(self.effects, "effects");
    }
};

struct MapTurnEffect : MapEffectPart {
    int spareValue = 0;
    std::vector<int> spareValues;

    // Saves hold two more values here than for MapLoopEffect, between mapType and effectFlags, so
    // the two lists cannot be merged.
    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.mapType);
        field(self.spareValue);
        field(self.spareValues);
        field(self.effectFlags);
        field(self.ssdFileName);
        field(self.pngFileName);
        field(self.shake, "shake");
        field(self.effects, "effects");
    }
};

struct MapEffect {
    int mapType = 0;
    MapLoopEffect loop;
    MapTurnEffect turn;

    void read(yajl_val object);

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.mapType, "map_type");
        // Without a key these two are only saved; MapEffect::read() fills each part when the JSON
        // has "loop" or "turn".
        field(self.loop);
        field(self.turn);
    }
};

// Makes certain characters stronger.
struct CharacterBoost {
    std::vector<int> mapTypes;
    std::vector<int> characterGroups;
    std::vector<int> characterIds;
    std::vector<SkillEffect> effects;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.mapTypes, "map_type");
        field(self.characterGroups, "character_groups");
        field(self.characterIds, "character_ids");
        field(self.effects, "effects");
    }
};

// Lasts over several battles of the board game.
struct MapGameEffect {
    int statusId = 0;
    std::string name;
    Arguments args;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.statusId, "status_id");
        field(self.name);
        // Takes the whole JSON object although it has no key, because FieldReader treats Arguments
        // apart; the name above is only saved.
        field(self.args);
    }
};

// Strengthens the party of whoever fights a raid, for another player or the alliance.
struct SupportBuff {
    // SupportBuff::read() replaces any value that is not above 0, so -1 remains only in a record
    // that has not been read.
    int characterId = -1;
    std::string description;
    std::vector<SkillEffect> effects;

    void read(yajl_val object);

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.characterId, "character_id");
        field(self.description, "description");
        field(self.effects, "effects");
    }
};

struct PlayerSupportBuff : SupportBuff {
    std::string userName;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.userName, "user_name");
        // Hands on the derived object, so that saves hold the name first and the inherited fields
        // behind it.
        SupportBuff::fields(self, field);
    }
};

}  // namespace Quest
