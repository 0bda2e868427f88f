// Each kind of tooltip, opened at once or by holding a button.
#include "devtools/Panel.h"
#include "devtools/ThePlayer.h"
#include "engine/files/assets.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/world/world.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/tooltips/QevTooltipButton.h"

namespace {
// One row of TIPS. The attach function adds the tooltip's own component to a button, fills in what
// that component has to tell about, and returns it as the ToolTipAnchor through which ShowTip
// opens any kind in the same way.
struct TooltipTest {
  const char* label;
  std::function<ToolTipAnchor&(Object& button)> attach;

  // Puts a fresh button into the middle of the picture, lets attach make it a tooltip button, and
  // opens the tip without waiting for a press. The anchor captured by reference is a component of
  // the button, so it outlives this call.
  void ShowTip(Image& in) const {
    Object& button = World::Get().Create("tip", in.object);
    auto& control = button.Add<Button>();
    control.label = "Hold";
    control.anchor = {vec2(0.5f), vec2(0.5f), vec2(0.5f)};
    control.size = {140, 64};
    button.Add<VeltrinButton>();
    ToolTipAnchor& anchor = attach(button);
    anchor.After(0, [&anchor] { anchor.ShowToolTip(); });  // once the button has its place
  }
};

// The first gladiator the player owns. The list must be checked before front(), which is undefined
// on an empty one. As attach calls this, the fault comes when the tip is built, not when Show is
// pressed.
std::shared_ptr<FighterData> AGladiator() {
  auto& own = ThePlayer::Game().fighters;
  if (own.empty()) throw Cheats::Fault{"the school is empty"};
  return own.front();
}

// For tips that share SubscriptionTooltip and differ by the name they put into its tooltip field.
ToolTipAnchor& Named(Object& button, const char* tooltip) {
  auto& about = button.Add<SubscriptionTooltip>();
  about.tooltip = tooltip;
  return about;
}

// The lambdas run from ShowTip, so no game record or asset is read while this table is set up.
// Their return type is spelled out because a deduced one would be a value, not a reference to the
// component.
const TooltipTest TIPS[] = {
    {"Text",
     [](Object& button) -> ToolTipAnchor& {
       auto& about = button.Add<GeneralTitleAndDescriptionTooltipButton>();
       about.titleKey = "ITEM_TOOLTIP_TITLE", about.descriptionKey = "ITEM_TOOLTIP";
       return about;
     }},
    {"Resource", [](Object& button) -> ToolTipAnchor& { return button.Add<ResourceTooltipButton>(); }},
    {"Special resource",
     [](Object& button) -> ToolTipAnchor& {
       auto& about = button.Add<SpecialResourceTooltipButton>();
       about.resourceType = ResourceTypes::HARD_COIN;
       return about;
     }},
    {"A hero's token",
     [](Object& button) -> ToolTipAnchor& {
       auto& about = button.Add<HeroesTokensTooltipButton>();
       about.Initialize(*HeroFightersUnlocks::Get().heroes.front());
       return about;
     }},
    {"Kind of match",
     [](Object& button) -> ToolTipAnchor& {
       auto& about = button.Add<MissionTitleAndDescriptionTooltupButton>();
       about.Initialize(MatchMode::ROUNDS);
       return about;
     }},
    {"Skill",
     [](Object& button) -> ToolTipAnchor& {
       auto& about = button.Add<SkillTooltipButton>();
       about.skill = Assets::LoadAll<SkillScriptableObject>("Skills/Active").front();
       return about;
     }},
    {"Two skills",
     [](Object& button) -> ToolTipAnchor& {
       auto& about = button.Add<TwoSkillTooltipButton>();
       about.fighterData = AGladiator();
       return about;
     }},
    {"Gladiator",
     [](Object& button) -> ToolTipAnchor& {
       auto& about = button.Add<FighterTooltipButton>();
       about.fighterData = AGladiator();
       // Copied from the gladiator, so fighterData has to be set first.
       about.power = about.fighterData->power;
       return about;
     }},
    {"Challenges",
     [](Object& button) -> ToolTipAnchor& {
       auto& about = button.Add<ChallengeTooltipButton>();
       about.quantity = 3;
       return about;
     }},
    {"Item", [](Object& button) -> ToolTipAnchor& { return button.Add<ItemTooltipButton>(); }},
    {"Experience", [](Object& button) -> ToolTipAnchor& { return Named(button, "ExperienceTooltip"); }},
    {"Forge stone", [](Object& button) -> ToolTipAnchor& { return Named(button, "ForgeStoneTooltip"); }},
};
// Null until a Show button is pressed; afterwards it points into TIPS.
const TooltipTest* shown = nullptr;

std::vector<Panel::Row> TooltipRows() {
  std::vector<Panel::Row> rows;
  // The loop takes the entries by reference, so &tip is the address of an element of TIPS and
  // stays valid after the loop.
  for (const TooltipTest& tip : TIPS) rows.push_back({tip.label, {}, {{"Show", [&tip] { shown = &tip; }}}});
  return rows;
}

// Draws the last tip chosen, or nothing while none is.
const Panel::Entry tooltips{"Tooltips", TooltipRows, [](Image& in) {
                              if (shown) shown->ShowTip(in);
                            }};
}  // namespace
