using System.Globalization;

namespace Velmora;

/// <summary>One token of a lane: what stands in that lane at that row.</summary>
public sealed class SegmentLaneCell
{
    public const string ARC_ID_PREFIX = "ARC", PATH_ID_PREFIX = "PATH_", NON_LETHAL_ID = "NON_LETHAL";

    /// <summary>Keep petals together, and embers too: IsPetal and IsEmber test ranges of these values.</summary>
    public enum eType
    {
        EMPTY, LETHAL_OBSTACLE, NON_LETHAL_OBSTACLE,
        PETAL_INDIVIDUAL, PETAL_GROUP, PETAL_SUPER, PETAL_PATH_BOUNDS, PETAL_PATH_SEPARATOR, PETAL_PATH_ARC,
        EMBER, EMBER_LARGE, EMBER_PATH_BOUNDS, EMBER_PATH_SEPARATOR, EMBER_PATH_ARC,
        HEART, POWERUP, PORTAL, LANE_HEIGHT, ELEVATION,
    }

    // Anything higher or deeper is a typing error: the road would leave the world.
    const float MaxElevation = 100;

    /// <summary>Shared by the cells of longer gaps, which make up most of a segment.</summary>
    internal static readonly SegmentLaneCell Empty = new(eType.EMPTY, 1);

    object m_Value = 0;
    ValidationInfo? m_ValidationInfo;

    public SegmentLaneCell(string laneCell, int heightIndex)
    {
        HeightIndex = heightIndex;
        ParseCell(laneCell);
    }

    public SegmentLaneCell(eType cellType, object value) => Set(cellType, value);

    public eType CellType { get; private set; }
    public int HeightIndex { get; }
    public ValidationInfo ValidationInfo => m_ValidationInfo ??= new();
    internal bool HasMessages => m_ValidationInfo is not null;

    /// <summary>True for cells without height: the next item in the same place stands at the same level.</summary>
    public bool IsEmpty() => CellType is eType.EMPTY or eType.NON_LETHAL_OBSTACLE or eType.PORTAL or eType.LANE_HEIGHT or eType.ELEVATION;
    public bool IsPetal() => CellType is >= eType.PETAL_INDIVIDUAL and <= eType.PETAL_PATH_ARC;
    public bool IsEmber() => CellType is >= eType.EMBER and <= eType.EMBER_PATH_ARC;

    public int GetEmptyAmount() => CellType == eType.EMPTY && m_Value is int amount ? amount : 1;
    public float GetElevation() => CellType is eType.LANE_HEIGHT or eType.ELEVATION && m_Value is float height ? height : 0;

    public string GetObstacleId() => CellType switch
    {
        eType.LETHAL_OBSTACLE => m_Value as string ?? "",
        eType.NON_LETHAL_OBSTACLE => NON_LETHAL_ID,
        _ => "",
    };

    public string GetPetalPathId() => CellType is eType.PETAL_PATH_BOUNDS or eType.PETAL_PATH_SEPARATOR or eType.PETAL_PATH_ARC ? Text : "";
    public string GetPetalArcId() => CellType == eType.PETAL_PATH_ARC ? Text.Replace(ARC_ID_PREFIX, "") : "";
    public string GetEmberPathId() => CellType is eType.EMBER_PATH_BOUNDS or eType.EMBER_PATH_SEPARATOR or eType.EMBER_PATH_ARC ? Text : "";
    public string GetEmberArcId() => CellType == eType.EMBER_PATH_ARC ? Text.Replace(ARC_ID_PREFIX, "") : "";

    string Text => m_Value as string ?? "";
    void Set(eType type, object value) => (CellType, m_Value) = (type, value);

    void ParseCell(string token)
    {
        if (token.Length == 0) Set(eType.EMPTY, 1);
        else if (token[0] == '.') Set(eType.EMPTY, int.TryParse(token.AsSpan(1), NumberStyles.Any, CultureInfo.InvariantCulture, out int rows) ? rows : 1);
        else if (ParsePetal(token) || ParseEmber(token) || ParseObstacle(token)) return;
        else if (token[0] == '@') Set(eType.HEART, 1);
        else if (token[0] == '&') Set(eType.POWERUP, 1);
        else if (token[0] == '~') Set(eType.PORTAL, 1);
        else if (token[0] == '^') SetHeight(eType.LANE_HEIGHT, token, 1);
        else if (token[0] == '+') SetHeight(eType.ELEVATION, token, 1);
        else if (token[0] == '-') SetHeight(eType.ELEVATION, token, -1);
        else
        {
            ValidationInfo.AddWarning("Segments: Unknown type of cell: " + token);
            Set(eType.EMPTY, 1);
        }
    }

    void SetHeight(eType type, string token, int sign)
    {
        Set(type, 0);
        if (!double.TryParse(token.AsSpan(1), NumberStyles.Any, CultureInfo.InvariantCulture, out double height)) return;
        if (Math.Abs(height) <= MaxElevation) m_Value = (float)(sign * height);
        else ValidationInfo.AddWarning("Segments: Height out of range: " + token);
    }

    bool ParsePetal(string token)
    {
        if (token[0] is not ('p' or 'P')) return false;
        if (token == "p") Set(eType.PETAL_INDIVIDUAL, 1);
        else if (token == "P") Set(eType.PETAL_GROUP, 1);
        else if (token == "ppp") Set(eType.PETAL_SUPER, 1);
        else return ParsePath(token, 'p', eType.PETAL_PATH_BOUNDS, eType.PETAL_PATH_SEPARATOR, eType.PETAL_PATH_ARC, "Petal");
        return true;
    }

    bool ParseEmber(string token)
    {
        if (token[0] is not ('e' or 'E')) return false;
        if (token == "e") Set(eType.EMBER, 1);
        else if (token == "E") Set(eType.EMBER_LARGE, 1);
        else return ParsePath(token, 'e', eType.EMBER_PATH_BOUNDS, eType.EMBER_PATH_SEPARATOR, eType.EMBER_PATH_ARC, "Ember");
        return true;
    }

    bool ParsePath(string token, char letter, eType bounds, eType separator, eType arc, string kind)
    {
        if (token[0] != letter)
        {
            ValidationInfo.AddWarning(token + " is not a recognized " + kind + " type.");
            return false;
        }
        if (token.AsSpan(1).StartsWith("-a")) Set(arc, ARC_ID_PREFIX + PATH_ID_PREFIX + token[3..]);
        else if (token[1] == letter) Set(separator, PATH_ID_PREFIX + token[2..]);
        else Set(bounds, PATH_ID_PREFIX + token[1..]);
        return true;
    }

    bool ParseObstacle(string token)
    {
        string id = token.ToUpperInvariant();
        if (id[0] == '#') Set(eType.NON_LETHAL_OBSTACLE, id[1..]);
        else if (char.IsAsciiLetterOrDigit(id[0])) Set(eType.LETHAL_OBSTACLE, id);
        else return false;
        return true;
    }
}
