#pragma once

#include <memory>
#include <string>

#include "data/character/CharacterDataDetail.h"
#include "data/shop/ExchangeStore.h"

// What the prizes of all exchange stores are.
namespace PrizeContent {

bool isCharacter(const MstPrizeExchangeModel& prize);
// With the prize's plus points; null when the master data lack him.
std::unique_ptr<CharacterDataDetail> createCharacter(const MstPrizeExchangeModel& prize);
// Whose pictures the offers need; a skill book shows whose it is.
std::vector<int64_t> findShownCharacters(const ExchangeStore::Offers& offers);

// How often the player may buy it at once: by the price, by what is left, and by how many he can
// hold; at least once.
int getMostPurchases(const ExchangeStore& store, const MstPrizeExchangeModel::Offer& offer);

// "を3冊入手しました"
std::string getMessage(const MstPrizeExchangeModel& prize, int purchases);

}  // namespace PrizeContent

// Somebody who is offered for money or as a prize, with the points that he has been given.
std::unique_ptr<CharacterDataDetail> createOfferedCharacter(int64_t characterId, int healthPlus,
                                                            int attackPlus, int restorationPlus);
