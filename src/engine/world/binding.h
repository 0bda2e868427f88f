#pragma once
#include "engine/world/component.h"

// A window is a layout file, which is a template (see Assets::Template), and a small class:
//
//   class QevOptionWindow : public Component {
//     Toggle* music; Text* version; Button* help;      described with FIELDS, bound by name
//   };
//   <Window class="QevOptionWindow" title="@options"> … <Toggle name="music"/> … </Window>
//
// The attribute class="T" of any element adds the component T to its object. When the element is complete, each field
// of T that links to an object or a component and is still none is bound to what carries the field's name below it.

// Returns what is missing or of another kind, one line each.
std::vector<std::string> BindByName(Component& owner);

// Points a field of that kind of link at the object, or at its component of the right type; false where it has none.
bool LinkTo(Object& target, const Type& link, void* field);
