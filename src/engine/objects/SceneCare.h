#pragma once
// The frame's side of scenes
namespace SceneCare {
    void Open();                                           // an empty scene to begin with, and the app's container
    void RunRequests();                                    // loads and unloads asked for since the last frame
    void TickServices();
    void Close();                                          // all scenes destroyed, all containers disposed
}
