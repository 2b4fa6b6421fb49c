namespace Velmora;

public partial class ActivityScrollableObject
{
    /// What can be done for a horse in the stable.
    public enum eActivity { BRUSH, FOOD, DECOR, ARMOR, NONE }
}
