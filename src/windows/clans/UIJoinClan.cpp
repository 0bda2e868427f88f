/*
 * Searches clans by name or id and shows the result in overlapping pages. Every search, turn of
 * the page and retry goes through OnSearchButton, which asks for the list again; SetupRows then
 * cuts the page out of the answer. search_ numbers the questions, so that a late answer to an
 * older one is dropped. The first search starts by itself, and is repeated if it failed with
 * nothing to show.
 */
#include "windows/clans/UIJoinClan.h"

#include "rules/clans/Clan.h"
#include "windows/common/AskAgain.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(UIJoinClan) {
  type.Base<Component>();
  FIELDS(nameField, searchButton, prevButton, nextButton, noClansMessage, scroll, rows);
}

void UIJoinClan::OnCreate() {
  searchButton->OnClickEvent.Add(this, [this](Object& pressed) { OnSearchButton(&pressed); });
  nameField->onEnter.Add(this, [this] { OnSearchButton(searchButton->object); });
  prevButton->OnClickEvent.Add(this, [this](Object& pressed) { OnSearchButton(&pressed, -SKIP_STEP); });
  nextButton->OnClickEvent.Add(this, [this](Object& pressed) { OnSearchButton(&pressed, SKIP_STEP); });
}

void UIJoinClan::OnEnable() {
  if (!hasSearched) OnSearchButton();
}

void UIJoinClan::OnSearchButton(Object* pressed, int turnBy) {
  hasSearched = true;
  std::string text = nameField->Get();
  // The new offset is kept in the callback and taken over only on success: going on from 9 asks
  // for 18, and a failure leaves it at 9.
  auto show = [this, pressed, skip = std::max(0, skipAmount + turnBy), search = ++search_](
                  bool works, const std::vector<ClanInfoData>& clans) {
    if (search != search_) return;
    if (works) return skipAmount = skip, SetupRows(clans);
    // Only a press is answered with a message; a search that began by itself fails quietly.
    if (pressed) ErrorMessageManager::Tell({"GENERAL_CONNECTION_ERROR"});
    if (rows.Count()) return;  // the last page stays
    hasSearched = false;
    noClansMessage->text = Words::Key("GENERAL_CONNECTION_ERROR");
    AskAgain::WhenOnline(*this, [this, search] {
      if (search == search_) OnSearchButton();
    });
  };
  // A press is covered by its wait; without one the answer is bound to this component.
  Clan::Found answer = pressed ? Clan::Found(AwaitedAnswer::To(*pressed, show)) : Clan::Found(this, show);
  bool isId = text.starts_with('#');
  if (isId) std::erase(text, '#');
  isId ? Clan::FindClanById(text, answer) : Clan::FindClans(text, answer);
}

// What ends before that page begins with its first one.
void UIJoinClan::SetupRows(const std::vector<ClanInfoData>& clans) {
  // With 15 clans an offset of 18 goes back to 0. This also keeps subspan within the list; an
  // empty one gives an empty page.
  if (skipAmount >= int(clans.size())) skipAmount = 0;
  auto rest = std::span(clans).subspan(size_t(skipAmount));
  auto page = rest.first(std::min(rest.size(), size_t(PAGE_SIZE)));
  rows.Show(page, [](UIClanOverview& card, const ClanInfoData& clan) { card.RefreshContent(clan); });
  prevButton->SetInteractable(skipAmount > 0);
  // The next page begins 9 further on, so one with 9 clans or fewer has none after it.
  nextButton->SetInteractable(int(page.size()) > SKIP_STEP);
  noClansMessage->text = Words::Key("CLAN_NONE_FOUND");
  noClansMessage->object->SetActive(page.empty());
  scroll->SetOffset(0);
}
