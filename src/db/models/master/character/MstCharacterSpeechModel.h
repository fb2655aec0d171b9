/*
 * Fetches what a character says in one category: either its lines in the order of their ids, or
 * just those tied to one immersive picture.
 */
#pragma once

#include "db/master/MstCharacterSpeech.h"
#include "db/models/Rows.h"

// What characters say, with a voice file for each line.
class MstCharacterSpeechModel : public masterdb::MstCharacterSpeech {
public:
    using MstCharacterSpeech::MstCharacterSpeech;

    enum SPEECH_CATEGORY {
        SPEECH_CATEGORY_INTRODUCTION = 3,  // of a character that the player gets
    };

    static std::vector<MstCharacterSpeechModel> getCharacterSpeech(SPEECH_CATEGORY category,
                                                                   int characterId) {
        // There is no condition on the immersive picture, so lines that belong to one are among
        // the results too.
        return findRows<MstCharacterSpeechModel>(CategoryId == int(category) &&
                                                 CharacterId == characterId)
            .orderBy(ServerId)
            .all();
    }
    // All three columns have to match. No order is set here, so a caller that needs one has to
    // sort the lines itself.
    static std::vector<MstCharacterSpeechModel> getImmersiveCharacterSpeech(
        SPEECH_CATEGORY category, int characterId, uint64_t immersiveIllustId) {
        return findRows<MstCharacterSpeechModel>(CategoryId == int(category) &&
                                                 CharacterId == characterId &&
                                                 ImmersiveIllustCharacterId == immersiveIllustId)
            .all();
    }
};
