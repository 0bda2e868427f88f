#pragma once

// The sources of the scene's shader programs. Words such as SHINY select what a program can do: software rendering pays
// for every branch, so each kind of surface has a program of its own.
namespace shaders {
extern const char* const FRAME;    // the block that all share; stands before each of the others
extern const char* const SURFACE;  // what is known of a place that is seen,
extern const char* const SHADE;    // and the light that it sends to the eye
extern const char* const SKY_VERTEX;
extern const char* const SKY_FRAGMENT;  // where nothing stands
extern const char* const SOLID_VERTEX;
extern const char* const SOLID_FRAGMENT;   // lights each surface as it is drawn, or stores it
extern const char* const LIGHTING_VERTEX;  // with what its fragments know instead of the block,
extern const char* const CARRIED_FRAME;
extern const char* const STORED_FRAGMENT;    // which light what was stored, each point once
extern const char* const DISTANCE_FRAGMENT;  // or show how far away it is
extern const char* const DEPTH_VERTEX;
extern const char* const DEPTH_FRAGMENT;
extern const char* const HEIGHT_FRAGMENT;
extern const char* const COVER_VERTEX;  // one triangle over the whole picture
extern const char* const SOFTEN_FRAGMENT;
extern const char* const FLAT_VERTEX;
extern const char* const FLAT_FRAGMENT;
extern const char* const OUTLINE_VERTEX;
extern const char* const OUTLINE_FRAGMENT;
}  // namespace shaders
