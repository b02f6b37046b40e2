// What the game hands to the engine at start: tags, layers, the first scene.
