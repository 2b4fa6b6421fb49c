namespace Velmora;

/// <summary>The pools of shade under trees. They belong to places of the world, so they stay where they are while the ground moves on beneath the
/// ride.</summary>
sealed class GroundShade(int columns, int rows)
{
    const float STRENGTH = 150;

    readonly (Coord2 place, byte dark, Vector2 trunk)[] pools = new (Coord2, byte, Vector2)[columns * rows];      // trunk: the nearest

    /// <summary>Darkens the vertices around a place. Places and radius in grid units.</summary>
    public void Add(Vector2 place, float radius)
    {
        for (int y = (int)MathF.Ceiling(place.Y - radius); y <= place.Y + radius; y++)
            for (int x = (int)MathF.Ceiling(place.X - radius); x <= place.X + radius; x++)
            {
                float far = Vector2.Distance(new(x, y), place) / radius;
                if (far >= 1) continue;
                ref var pool = ref At(x, y);
                if (pool.place != new Coord2(x, y)) pool = (new(x, y), 0, place);
                if (Vector2.DistanceSquared(place, new(x, y)) < Vector2.DistanceSquared(pool.trunk, new(x, y))) pool.trunk = place;
                pool.dark = (byte)Math.Min(255, pool.dark + (1 - far * far) * (1 - far * far) * STRENGTH);
            }
    }

    /// <summary>255 = full light.</summary>
    public byte Light(Coord2 place)
    {
        ref var pool = ref At(place.x, place.y);
        return pool.place == place ? (byte)(255 - pool.dark) : (byte)255;
    }

    /// <summary>Whether a place is so near to the middle of such a thing.</summary>
    public bool HasTrunk(Vector2 place, float reach)
    {
        for (int y = (int)MathF.Round(place.Y - reach); y <= MathF.Round(place.Y + reach); y++)
            for (int x = (int)MathF.Round(place.X - reach); x <= MathF.Round(place.X + reach); x++)
            {
                ref var pool = ref At(x, y);
                if (pool.place == new Coord2(x, y) && pool.dark > 0 && Vector2.DistanceSquared(pool.trunk, place) < reach * reach) return true;
            }
        return false;
    }

    public void Clear() => Array.Clear(pools);

    ref (Coord2 place, byte dark, Vector2 trunk) At(int x, int y) => ref pools[Coord2.Modulo(x, columns) + Coord2.Modulo(y, rows) * columns];
}
