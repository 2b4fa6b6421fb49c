global using System.Numerics;
global using System.Threading;
global using Engine;
