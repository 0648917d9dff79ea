#pragma once

#include <functional>

#include "map/search/records.h"

class tWindow;

/** How the screens for addresses and streets have their fields filled in. What is changed belongs to
 *  the owner, and the callbacks run under its lock; none does when the user leaves with EXIT. */

struct tStreetField {
  bool isChosen = false;
  tMapSearchKey street = {};

  void Fields(auto& record) { record.Bool(isChosen).Part(street); }
};
void AskForStreet(tWindow& owner, tStreetField& field, std::function<void()> onChanged);
/** The street, or "None". */
tString FieldText(const tStreetField& field);

/** First whether he wants a city at all. */
void AskForCity(tWindow& owner, const tString& question, tSearchArea& area,
                std::function<void()> onChanged);
/** The city, or "Any". */
tString CityFieldText(const tSearchArea& area);
