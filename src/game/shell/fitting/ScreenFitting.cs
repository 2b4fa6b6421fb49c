using Vorel.Cameras;

namespace Velmora;

/// <summary>Sets a different scale on some device families.</summary>
public class ScaleToDevice : Component
{
    [Stored] public float m_ScaleRatio = 1;
    [Stored] public DeviceType[] m_DeviceTypes = [];

    protected override void OnCreated()
    {
        if (m_DeviceTypes.Contains(DeviceUtilities.GetDeviceType())) Node.LocalScale *= m_ScaleRatio;
    }
}

/// <summary>Sets a different position and scale for each of three aspect ratios.</summary>
public class TransformToRatio : Component
{
    public enum eScreenRatio { iPhone_16_9, iPhone_3_2, iPad_4_3 }

    [Record]
    public struct sRatioValues
    {
        [Stored] public Vector2 m_ScreenSize;
        [Stored] public Vector3 m_LocalPosition, m_LocalScale;
    }

    [Stored] public List<sRatioValues> m_RatioTransforms = [];

    protected override void OnCreated()
    {
        var screen = ScreenRatio();
        foreach (var it in m_RatioTransforms)
        {
            if (GetClosestScreenRatio((int)it.m_ScreenSize.X, (int)it.m_ScreenSize.Y) != screen) continue;
            (Node.LocalPosition, Node.LocalScale) = (it.m_LocalPosition, it.m_LocalScale);
            return;
        }
    }

    public static eScreenRatio ScreenRatio() => GetClosestScreenRatio(Host.Width, Host.Height);

    public static eScreenRatio GetClosestScreenRatio(int width, int height)
    {
        float ratio = width / (float)height;
        float wide = Math.Abs(ratio - 16 / 9f), medium = Math.Abs(ratio - 1.5f), narrow = Math.Abs(ratio - 4 / 3f);
        return wide <= medium ? eScreenRatio.iPhone_16_9 : medium <= narrow ? eScreenRatio.iPhone_3_2 : eScreenRatio.iPad_4_3;
    }
}

/// <summary>Moves a node once to the center, an edge or a corner of a renderer.</summary>
public class AutoPositionToRenderer : Component
{
    public enum ePosition { CENTRE, TOP, BOTTOM, LEFT, RIGHT, UPPER_LEFT, UPPER_RIGHT, LOWER_LEFT, LOWER_RIGHT }

    [Stored] public Renderer? m_Reference;
    [Stored] public ePosition m_Anchor;
    [Stored] public Vector3 m_HardOffset;
    Vector3 m_Position;

    protected override void OnFirstFrame()
    {
        Recentre();
        Destroy(this);
    }

    public void Recentre()
    {
        if (m_Reference == null) return;
        var bounds = m_Reference.Bounds;
        m_Position = bounds.Center;
        if (m_Anchor is ePosition.TOP or ePosition.UPPER_LEFT or ePosition.UPPER_RIGHT) m_Position.Y = bounds.Max.Y;
        if (m_Anchor is ePosition.BOTTOM or ePosition.LOWER_LEFT or ePosition.LOWER_RIGHT) m_Position.Y = bounds.Min.Y;
        if (m_Anchor is ePosition.LEFT or ePosition.UPPER_LEFT or ePosition.LOWER_LEFT) m_Position.X = bounds.Min.X;
        if (m_Anchor is ePosition.RIGHT or ePosition.UPPER_RIGHT or ePosition.LOWER_RIGHT) m_Position.X = bounds.Max.X;
        Node.Position = m_Position + m_HardOffset;
    }
}

/// <summary>Keeps a node in front of a camera.</summary>
public class FollowCamera : Component
{
    [Stored] public string m_CameraName = "";
    [Stored] public float m_CameraOffset;

    protected override void OnFrame()
    {
        if (CameraManager.Current?[m_CameraName] is not { } camera) return;
        Node.Forward = camera.Node.Forward;
        Node.Position = camera.Node.Position + camera.Node.Forward.Normalized() * m_CameraOffset;
    }
}
