using System.Numerics;

namespace Engine;

public readonly struct Hit
{
    public Collider Collider { get; }
    public Vector3 Point { get; }
    public float Distance { get; }
}

public static class Contacts
{
    public static void Along(Ray ray, int mask, List<Hit> into) { }                       // all solids, triggers too; nearest first, ties in tree order
    public static void At(Vector2 point, int mask, List<Collider> into) { }               // flat ones
}
