#pragma once

#include "db/master/MstPrizeExchangeInformation.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"

// What the entrance of the item exchange advertises.
class MstPrizeExchangeInformationModel : public masterdb8::MstPrizeExchangeInformation {
public:
    using MstPrizeExchangeInformation::MstPrizeExchangeInformation;

    // The highly recommended ones last.
    static std::vector<MstPrizeExchangeInformationModel> getFeaturedItems(int64_t now) {
        return findRows<MstPrizeExchangeInformationModel>(
                   isScheduled<MstPrizeExchangeInformation>(now))
            .orderBy(HighlyRecommended)
            .all();
    }
};
