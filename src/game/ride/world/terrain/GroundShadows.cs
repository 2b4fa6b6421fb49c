namespace Velmora;

/// <summary>The shadows under trees. They are stored by map position, so they stay in place while the terrain follows the ride.</summary>
sealed class GroundShadows(int columns, int rows)
{
    const float STRENGTH = 150;

    readonly (Coord2 coord, byte darkness, Vector2 trunk)[] cells = new (Coord2, byte, Vector2)[columns * rows];  // trunk: the nearest one

    /// <summary>Darkens the vertices around a position. Position and radius are in grid units.</summary>
    public void Add(Vector2 position, float radius)
    {
        for (int y = (int)MathF.Ceiling(position.Y - radius); y <= position.Y + radius; y++)
            for (int x = (int)MathF.Ceiling(position.X - radius); x <= position.X + radius; x++)
            {
                float distance = Vector2.Distance(new(x, y), position) / radius;
                if (distance >= 1) continue;
                ref var cell = ref CellAt(x, y);
                if (cell.coord != new Coord2(x, y)) cell = (new(x, y), 0, position);
                if (Vector2.DistanceSquared(position, new(x, y)) < Vector2.DistanceSquared(cell.trunk, new(x, y))) cell.trunk = position;
                cell.darkness = (byte)Math.Min(255, cell.darkness + (1 - distance * distance) * (1 - distance * distance) * STRENGTH);
            }
    }

    /// <summary>255 = full light.</summary>
    public byte GetLight(Coord2 coord)
    {
        ref var cell = ref CellAt(coord.x, coord.y);
        return cell.coord == coord ? (byte)(255 - cell.darkness) : (byte)255;
    }

    /// <summary>Whether a trunk is within reach of a position.</summary>
    public bool HasTrunk(Vector2 position, float reach)
    {
        for (int y = (int)MathF.Round(position.Y - reach); y <= MathF.Round(position.Y + reach); y++)
            for (int x = (int)MathF.Round(position.X - reach); x <= MathF.Round(position.X + reach); x++)
            {
                ref var cell = ref CellAt(x, y);
                if (cell.coord == new Coord2(x, y) && cell.darkness > 0 && Vector2.DistanceSquared(cell.trunk, position) < reach * reach) return true;
            }
        return false;
    }

    public void Clear() => Array.Clear(cells);

    ref (Coord2 coord, byte darkness, Vector2 trunk) CellAt(int x, int y) => ref cells[Coord2.Modulo(x, columns) + Coord2.Modulo(y, rows) * columns];
}
