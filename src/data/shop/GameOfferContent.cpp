/*
 * Tells from the layout alone whether an offer has three parts, on which Count() relies.
 */
#include "data/shop/GameOfferContent.h"

DESCRIBE(GameOfferContent) {
  FIELDS(id, offerName, windowLayout, offer1, offer2, offer3, percentageOfSavings, backgroundImagePath);
}

bool GameOfferContent::HasThree() const {
  return windowLayout == GameOffersWindowLayout::THREEOFFERS ||
         windowLayout == GameOffersWindowLayout::THREEOFFERSCROLL;
}
