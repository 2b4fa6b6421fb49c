namespace Engine;

public enum Moment { BeforeFirstScene, FirstSceneBuilt, AfterFirstScene }

// static methods
[AttributeUsage(AttributeTargets.Method)]
public sealed class AtAttribute : Attribute
{
    public AtAttribute(Moment moment, int order = 0) { }
}
