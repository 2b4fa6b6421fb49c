namespace Velmora;

public partial class ActivityScrollableObject
{
    /// <summary>What can be done for a horse in the stable.</summary>
    public enum eActivity { BRUSH, FOOD, DECOR, ARMOR, NONE }
}
