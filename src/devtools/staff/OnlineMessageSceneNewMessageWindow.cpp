/*
 * A form in which the staff makes a new message template: an information, a gift or an address to
 * open. What is typed gathers in one shared Form, which the rows read and write through callbacks.
 * Most of a gift is kept as counts by field name, and GetGiftReward turns these into a reward when
 * the template is created. Boosters and consumables are written straight into the message's own
 * reward and copied from there. After creation the form is emptied, the panel closes and the
 * opener learns the name.
 */
#include "devtools/staff/OnlineMessageSceneNewMessageWindow.h"

#include "data/resources/QevResourcesManager.h"
#include "devtools/Cheats.h"
#include "devtools/RecordForm.h"
#include "devtools/staff/OnlineMessagingMenu.h"
#include "devtools/staff/Recipe.h"
#include "engine/base/plain_text.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/gifts/GiftManager.h"

namespace {
// The five rarities of items share this table, and the rarity alone tells their entries apart.
constexpr const char* ITEMS_PATH = "LootTables/InitialTable/EquipableItemTable";
// The upper limit for one field, not for the gift as a whole.
constexpr int MOST_IN_A_GIFT = 1'000'000;

// The name is both the control's name and the key in the form's counts, so it must differ from the
// names of the other counted things, the resources among them. Path and rarity go into the reward
// as they are.
struct CountedThing {
  const char* name;  // of its field
  const char* label;
  const char* path;
  Rarity rarity;
};
constexpr CountedThing GIFT_ITEMS[] = {{"itemsR1", "Items R1", ITEMS_PATH, Rarity::R1},
                                       {"itemsR2", "Items R2", ITEMS_PATH, Rarity::R2},
                                       {"itemsR3", "Items R3", ITEMS_PATH, Rarity::R3},
                                       {"itemsR4", "Items R4", ITEMS_PATH, Rarity::R4},
                                       {"itemsR5", "Items R5", ITEMS_PATH, Rarity::R5}};
constexpr CountedThing GIFT_STATUES[] = {
    {"statueWood", "Statue, wood", "Statues/Fighter_Statue_Wood", Rarity::R2},
    {"statueMarble", "Statue, marble", "Statues/Fighter_Statue_Marble", Rarity::R3},
    {"statueSilver", "Statue, silver", "Statues/Fighter_Statue_Silver", Rarity::R4},
    {"statueGold", "Statue, gold", "Statues/Fighter_Statue_Gold", Rarity::R5},
    {"statueEquipable", "Statue, armed", "Statues/Fighter_Statue_Equiped", Rarity::R5},
    {"snsMaleStatue", "Sword and shield, man", "Statues/Fighter_Statue_SS_Male", Rarity::R5},
    {"snsFemaleStatue", "Sword and shield, woman", "Statues/Fighter_Statue_SS_Female", Rarity::R5},
    {"dualMaleStatue", "Two weapons, man", "Statues/Fighter_Statue_DW_Male", Rarity::R5},
    {"dualFemaleStatue", "Two weapons, woman", "Statues/Fighter_Statue_DW_Female", Rarity::R5},
    {"thMaleStatue", "Two-handed, man", "Statues/Fighter_Statue_TH_Male_Offer", Rarity::R5},
    {"thFemaleStatue", "Two-handed, woman", "Statues/Fighter_Statue_TH_Female", Rarity::R5},
    {"dumbStatue", "Two-handed, giant", "Statues/Fighter_Statue_TH_Dumb", Rarity::R5},
    {"spearMaleStatue", "Spear, man", "Statues/Fighter_Statue_Spear_Male", Rarity::R5},
    {"spearFemaleStatue", "Spear, woman", "Statues/Fighter_Statue_Spear_Female", Rarity::R5}};

// A resource that can be given, as a row of the form.
struct OnlineMessageGiftResource {
  // Name() is the key under which the count is kept, while the row shows the name of the reward.
  ResourceTypes m_resourceType;
  const ResourceReward* kind;
  std::string Name() const { return EnumName(m_resourceType); }
  // Hard coins and wildcards of the fitting room have a field of their own, which is set even to
  // 0. Other resources become an entry in a list, so a quantity of 0 must add none.
  void AddTo(ChestReward::ChestRewardInfo& reward, int quantity) const {
    if (m_resourceType == ResourceTypes::HARD_COIN)
      reward.hardCoinsContent = quantity;
    else if (m_resourceType == ResourceTypes::CUSTOMIZATION_WILDCARD)
      reward.guaranteeCustomizationWildCard = quantity;
    else if (quantity > 0)
      reward.guaranteeResources.push_back({quantity, kind->name, kind->GetRarity()});
  }
  // Resource types without a ResourceReward are left out. GiftRows and GetGiftReward both go by
  // this list, so what has a row is also what gets into the reward.
  static std::vector<OnlineMessageGiftResource> GetAll() {
    std::vector<OnlineMessageGiftResource> all;
    for (auto& [name, number] : TypeOf<ResourceTypes>().names)
      if (const ResourceReward* kind = ResourceReward::KindOf(ResourceTypes(number)))
        all.push_back({ResourceTypes(number), kind});
    return all;
  }
};
}  // namespace

// The panel's callback holds the window, which nobody else keeps.
void OnlineMessageSceneNewMessageWindow::Open(std::function<void(const std::string& name)> then) {
  auto window = std::make_shared<OnlineMessageSceneNewMessageWindow>();
  window->then_ = std::move(then);
  window->RestartMessage();
  Panel::Open({"New message", [window] { return window->Rows(); }});
}

// Empties the form in place rather than making a new one, because the rows hold this very form and
// even references to fields in it.
void OnlineMessageSceneNewMessageWindow::RestartMessage() {
  *form_ = {};
  form_->message.chestModelPath = GiftManager::CHEST;
}

// A field that was never filled in counts as 0, and asking for it adds no entry.
int OnlineMessageSceneNewMessageWindow::Count(const std::string& name) const {
  auto found = form_->counts.find(name);
  return found == form_->counts.end() ? 0 : found->second;
}

Panel::Row OnlineMessageSceneNewMessageWindow::CountRow(const std::string& label, const std::string& name) {
  auto window = shared_from_this();
  return Panel::Number(
      label, name, [window, name] { return window->Count(name); },
      [window, name](int count) {
        // Thrown before anything is stored, so the former count stays. Both 0 and 1'000'000 are
        // accepted.
        if (count < 0 || count > MOST_IN_A_GIFT) throw Cheats::Fault{"nobody gets " + std::to_string(count)};
        window->form_->counts[name] = count;
      });
}

std::vector<Panel::Row> OnlineMessageSceneNewMessageWindow::Rows() {
  auto window = shared_from_this();
  Place place = Place::Of<OnlineGiftMessageSO>([form = form_] { return &form->message; });
  // Gives the row and its first button, if it has one, the same control name, so the field is
  // found by that name in either shape.
  auto field = [&](const char* name, const char* label, const char* control) {
    Panel::Row row = RecordForm::FieldRow(place, name, label);
    row.name = control;
    if (!row.buttons.empty()) row.buttons[0].name = control;
    return row;
  };
  std::vector<Panel::Row> rows{
      field("titleKey", "Title (key)", "titleKey"), field("sourceKey", "From whom (key)", "sourceKey"),
      field("messageKey", "Text (key)", "messageKey"), field("hasToShowAuto", "Opens by itself", "autoShow"),
      field("hasToPushNotifications", "Also as a notification", "pushNotification")};
  auto& message = form_->message;
  auto choice = [&]<class E>(const char* label, const char* name, E& value, std::vector<E> values) {
    std::vector<std::string> names;
    for (E each : values) names.push_back(EnumName(each));
    // The reference points into the form's message. The callbacks hold the form too, so it stays
    // good after this call has ended.
    rows.push_back(Panel::Choice(
        label, name, [form = form_, &value] { return EnumName(value); }, [names] { return names; },
        [form = form_, &value](const std::string& chosen) { value = *EnumValue<E>(chosen); }));
  };
  using enum OnlineMessageType;
  using enum OnlineMessageTarget;
  // The rows for a gift and for an address follow the kind chosen here. What was entered for
  // another kind stays in the form and is passed over when the template is made.
  choice("Kind", "type", message.messageType, {TYPE_INFO, TYPE_GIFT, TYPE_URL});
  choice("To whom", "target", message.messageTarget, {TARGET_INDIVIDUAL, TARGET_BROADCAST});
  if (message.messageType == TYPE_GIFT)
    rows.push_back({"Gift",
                    [window] {
                      auto& counts = window->form_->counts;
                      // Counts kinds, not pieces: 3 items of R1 and 2 wooden statues are 2 kinds.
                      auto given = std::count_if(counts.begin(), counts.end(), [](auto& c) { return c.second > 0; });
                      auto& picked = window->form_->message.chestReward;
                      return Counted(
                          size_t(given) + picked.guaranteeBoosters.size() + picked.guaranteeConsumables.size(), "kind");
                    },
                    {{"Open",
                      [window] {
                        Panel::Open({"Gift", [window] { return window->GiftRows(); }});
                      },
                      "giftOptions"}}});
  if (message.messageType == TYPE_URL)
    rows.push_back({.label = "Address",
                    .value = [window] { return window->form_->url; },
                    .write = [window](const std::string& text) { window->form_->url = text; },
                    .hint = "https://",
                    .name = "url"});
  // Creation comes first: with an empty name it throws, and the form keeps what was typed. The
  // opener is told last, when the template exists and this panel is closed.
  Panel::Row name = Panel::Asks("Name of the template", "its name", "Create", [window](const std::string& text) {
    window->CreateAndSaveMessage(text);
    window->RestartMessage();
    Panel::Back();
    if (window->then_) window->then_(text);
  });
  name.name = "messageName";
  // Create is still the first button here, since Reset is added after it.
  name.buttons[0].name = "createMessageButton";
  name.buttons.push_back({"Reset", [window] { window->RestartMessage(); }, "resetBtn"});
  rows.push_back(name);
  return rows;
}

std::vector<Panel::Row> OnlineMessageSceneNewMessageWindow::GiftRows() {
  std::vector<Panel::Row> rows;
  for (const CountedThing& item : GIFT_ITEMS) rows.push_back(CountRow(item.label, item.name));
  for (const CountedThing& statue : GIFT_STATUES) rows.push_back(CountRow(statue.label, statue.name));
  rows.push_back(CountRow("Wildcards of the forge", "orichalchus"));
  for (const OnlineMessageGiftResource& resource : OnlineMessageGiftResource::GetAll()) {
    rows.push_back(CountRow(resource.kind->name, resource.Name()));
    rows.back().icon = resource.kind->GetSprite();
  }
  // These rows work on the reward inside the message, not on the counts, so RestartMessage clears
  // them together with the message.
  auto supplies = Recipe::SupplyRows([form = form_] { return &form->message.chestReward; });
  std::move(supplies.begin(), supplies.end(), std::back_inserter(rows));
  return rows;
}

// Builds the reward anew from the counts at each call and leaves the form alone. A 2 in "itemsR3"
// becomes the entry {2, ITEMS_PATH, Rarity::R3}, and a 0 becomes none.
ChestReward::ChestRewardInfo OnlineMessageSceneNewMessageWindow::GetGiftReward() const {
  ChestReward::ChestRewardInfo reward;
  for (const CountedThing& item : GIFT_ITEMS)
    if (int count = Count(item.name)) reward.guaranteeEquipable.push_back({count, item.path, item.rarity});
  reward.guaranteeForgeWildCards = Count("orichalchus");
  for (const CountedThing& statue : GIFT_STATUES)
    if (int count = Count(statue.name)) reward.guaranteeStatues.push_back({count, statue.path, statue.rarity});
  for (const OnlineMessageGiftResource& resource : OnlineMessageGiftResource::GetAll())
    resource.AddTo(reward, Count(resource.Name()));
  // The two lists have the same type, so one loop over member pointers serves both. Supplies with
  // a quantity of 0 or less are dropped.
  for (auto list :
       {&ChestReward::ChestRewardInfo::guaranteeBoosters, &ChestReward::ChestRewardInfo::guaranteeConsumables})
    for (const auto& supply : form_->message.chestReward.*list)
      if (supply.quantityOrRolls > 0) (reward.*list).push_back(supply);
  return reward;
}

void OnlineMessageSceneNewMessageWindow::CreateAndSaveMessage(const std::string& name) const {
  if (name.empty()) throw Cheats::Fault{"give it a name"};
  // A copy, so that the reward built from the counts does not overwrite the supplies picked in the
  // form.
  OnlineGiftMessageSO from = form_->message;
  from.chestReward = GetGiftReward();
  OnlineMessage message = OnlineMessagingMenu::Write(from);
  // A gift keeps the body that Write made. For the other kinds it is replaced, by the address or
  // by nothing.
  if (message.messageType != OnlineMessageType::TYPE_GIFT)
    message.body = message.messageType == OnlineMessageType::TYPE_URL ? form_->url : "";
  OnlineMessagingMenu::KeepTemplate(name, message);
}
