using Vorel.Cameras;

namespace Velmora;

/// <summary>Offsets a node by the value set for the closest aspect ratio.</summary>
public class RepositionToAspectRatio : Component
{
    [Record]
    public struct RepositionInfo
    {
        [Stored] public Vector2 ScreenSize;
        [Stored] public Vector3 Offset;
        [Stored] public float m_DecimalRatio;

        public readonly bool IsInit => m_DecimalRatio > 0;
        public readonly float Ratio => m_DecimalRatio;
        public void CalcRatio() => m_DecimalRatio = ScreenSize.X / ScreenSize.Y;
    }

    [Stored] public RepositionInfo[] m_RepositionInfo = [];
    [Stored] public Camera? m_Camera;
    Vector3 m_InitialPosition;

    protected override void OnCreated() => m_InitialPosition = Node.Position;
    protected override void OnFirstFrame() => Refresh();

    public void Refresh()
    {
        if (CameraManager.Current is not { } cameras || m_RepositionInfo.Length == 0) return;
        if (m_Camera == null) m_Camera = cameras.MainCamera;
        int nearest = 0;
        for (int i = 0; i < m_RepositionInfo.Length; i++)
        {
            if (!m_RepositionInfo[i].IsInit) m_RepositionInfo[i].CalcRatio();
            if (Distance(i) < Distance(nearest)) nearest = i;
        }
        Node.Position = m_InitialPosition + m_RepositionInfo[nearest].Offset;

        float Distance(int i) => Math.Abs(m_RepositionInfo[i].Ratio - m_Camera.Aspect);
    }
}
