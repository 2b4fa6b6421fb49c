namespace Engine;

// null leaves a material's shader as it is
public sealed class Shader : EngineObject
{
    public static Shader? Find(string name) => default!;
}
