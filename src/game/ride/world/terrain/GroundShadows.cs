namespace Velmora;

/// <summary>The shadows under trees. They are stored by map position, so they stay in place while the terrain follows the ride.</summary>
sealed class GroundShadows(int columns, int rows)
{
    const float STRENGTH = 150;

    readonly (Coord2 place, byte dark, Vector2 trunk)[] cells = new (Coord2, byte, Vector2)[columns * rows];      // trunk: the nearest one

    /// <summary>Darkens the vertices around a position. Position and radius are in grid units.</summary>
    public void Add(Vector2 position, float radius)
    {
        for (int y = (int)MathF.Ceiling(position.Y - radius); y <= position.Y + radius; y++)
            for (int x = (int)MathF.Ceiling(position.X - radius); x <= position.X + radius; x++)
            {
                float far = Vector2.Distance(new(x, y), position) / radius;
                if (far >= 1) continue;
                ref var cell = ref CellAt(x, y);
                if (cell.place != new Coord2(x, y)) cell = (new(x, y), 0, position);
                if (Vector2.DistanceSquared(position, new(x, y)) < Vector2.DistanceSquared(cell.trunk, new(x, y))) cell.trunk = position;
                cell.dark = (byte)Math.Min(255, cell.dark + (1 - far * far) * (1 - far * far) * STRENGTH);
            }
    }

    /// <summary>255 = full light.</summary>
    public byte GetLight(Coord2 place)
    {
        ref var cell = ref CellAt(place.x, place.y);
        return cell.place == place ? (byte)(255 - cell.dark) : (byte)255;
    }

    /// <summary>Whether a trunk is within reach of a position.</summary>
    public bool HasTrunk(Vector2 position, float reach)
    {
        for (int y = (int)MathF.Round(position.Y - reach); y <= MathF.Round(position.Y + reach); y++)
            for (int x = (int)MathF.Round(position.X - reach); x <= MathF.Round(position.X + reach); x++)
            {
                ref var cell = ref CellAt(x, y);
                if (cell.place == new Coord2(x, y) && cell.dark > 0 && Vector2.DistanceSquared(cell.trunk, position) < reach * reach) return true;
            }
        return false;
    }

    public void Clear() => Array.Clear(cells);

    ref (Coord2 place, byte dark, Vector2 trunk) CellAt(int x, int y) => ref cells[Coord2.Modulo(x, columns) + Coord2.Modulo(y, rows) * columns];
}
