#pragma once

#include "db/master/MstTrailCharacterSpeech.h"
#include "db/models/Rows.h"

// What the characters of a trail event say, depending on how friendly they are.
class MstTrailCharacterSpeechModel : public masterdb8::MstTrailCharacterSpeech {
public:
    using MstTrailCharacterSpeech::MstTrailCharacterSpeech;

    // An empty record when they say nothing yet.
    static MstTrailCharacterSpeechModel getSpeech(int characterEventId, int level) {
        return findRows<MstTrailCharacterSpeechModel>(TrailGridEventId == characterEventId &&
                                                      Level <= level)
            .orderByDescending(Level)
            .first()
            .value_or(MstTrailCharacterSpeechModel());
    }
};
