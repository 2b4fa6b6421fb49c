using System.Numerics;

namespace Engine;

public sealed class Line : Renderer
{
    public Vector3[] Points = [];
    public float StartWidth, EndWidth;
    public bool InWorld;
}
