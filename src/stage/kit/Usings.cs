global using System.Numerics;
global using Engine;
global using static Velmora.Stage.ProceduralMath;
