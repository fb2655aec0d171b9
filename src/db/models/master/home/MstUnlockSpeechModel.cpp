/*
 * Finds a speech in two steps: the category leads to the id of its unlock level, and among the
 * rows for that id the first of the wanted type supplies the lines.
 */
#include "db/models/master/home/MstUnlockSpeechModel.h"

#include "db/models/MasterTable.h"
#include "framework/json/JsonText.h"

std::vector<std::string> MstUnlockSpeechModel::getUnlockSpeech(
    MstUnlockLevelModel::UNLOCK_CATEGORY category, MESSAGE_TYPE type) {
    static MasterTable<MstUnlockSpeech, &MstUnlockSpeech::unlockLevelId> table;
    for (const MstUnlockSpeech& row :
         table.of(MstUnlockLevelModel::getServerIdFromCategory(category))) {
        if (row.speechType == type) {
            return rizud::alt_json::readTexts(row.speechJson);
        }
    }
    return {};
}
