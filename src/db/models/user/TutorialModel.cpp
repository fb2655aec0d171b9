#include "db/models/user/TutorialModel.h"

#include "db/models/PhoneNote.h"
#include "framework/core/KorvelCommon.h"
#include "litesql/DataSource.h"

TutorialModel TutorialModel::getRow() {
    if (auto row = litesql::select<TutorialModel>().first()) {
        return std::move(*row);
    }
    TutorialModel row;
    row.appVersion = KorvelCommon::m_application_version;
    row.isShipTutorialEnd = false;
    row.isShipRecommendEnd = false;
    row.update();
    return row;
}

void TutorialModel::update() {
    keepNote([this] { Tutorial::update(); });
}
