namespace Engine;

// Default = OutQuad
public enum Ease { Default, Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InBack, OutBack, OutCirc, OutQuint }
