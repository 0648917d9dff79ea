#include "dialogs/nav/finds/questions.h"

#include "dialogs/nav/finds/find_by_name_screen.h"
#include "dialogs/nav/finds/place_texts.h"
#include "ui/toolkit/notices.h"

void AskForCity(tWindow& owner, const tString& question, tSearchArea& area,
                std::function<void()> onChanged) {
  const auto onCity = [&area, onChanged](const tLocality& city) {
    area.anyLocality = false;
    area.locality = city;
    onChanged();
  };
  AskEither(owner, question, Tr("Yes"), Tr("No"),
            [&owner, &area, onChanged, onCity](bool wantsCity) {
              if (!wantsCity) {
                area.anyLocality = true;
                return onChanged();
              }
              OpenFindByName(
                  owner, {.source = tFindRequest::tSource::Cities,
                          .city = area.anyLocality ? std::nullopt : std::optional(area.locality),
                          .onCity = onCity});
            });
}

void AskForStreet(tWindow& owner, tStreetField& field, std::function<void()> onChanged) {
  const auto onStreet = [&field, onChanged = std::move(onChanged)](const tMapSearchKey& street) {
    field = {true, street};
    onChanged();
  };
  OpenFindByName(owner, {.source = tFindRequest::tSource::Streets,
                         .street = field.isChosen ? std::optional(field.street) : std::nullopt,
                         .onStreet = onStreet});
}

tString FieldText(const tStreetField& field) {
  return field.isChosen ? StreetText(field.street) : Tr("None##street");
}

tString CityFieldText(const tSearchArea& area) {
  return area.anyLocality ? Tr("Any##city") : CityText(area.locality);
}
