#pragma once

// What moves by itself in each frame: animators, clips, picture sequences, movies, particles
namespace Motion { void Open(); }
