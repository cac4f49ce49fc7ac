/*
 * Lays one sprite of fog under the tiles of each step and takes it away as steps open. Initialize
 * must come first, as it fills the dictionary that the others read; SetFog then switches all banks
 * at once, while CoRemoveFog fades a single one over several frames.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>What lies far below a conquest's map, with a bank of fog under each step that isn't open.</summary>
public sealed class ConquestMapBackgroundVisual : Behaviour
{
    private const string FogPicture = "Effect/Sprite/Disc";
    private const float FogSeconds = 0.8f, Margin = 5;

    private static readonly Color fogColor = new(0.9f, 0.95f, 1, 0.55f);

    private readonly Dictionary<int, SpriteRenderer> fogs = [];

    /// <summary>The steps that have tiles here, and where these lie.</summary>
    public void Initialize(IEnumerable<IGrouping<int, Vector3>> activeSteps)
    {
        var picture = ResourceService.Load<Texture>(FogPicture);
        foreach (var step in activeSteps)
        {
            var (least, most) = (step.Aggregate(Vector3.Min), step.Aggregate(Vector3.Max));
            var fog = new SceneObject($"Fog{step.Key}", Transform).AddComponent<SpriteRenderer>();
            fog.Transform.Position = ((least + most) / 2) with { Z = Transform.Position.Z - 0.5f };
            fog.Texture = picture;
            // Tiles from 0 to 10 give a width of 15, so 2.5 stands over on each side; a single
            // tile still gets 5 by 5.
            fog.Size = new Vector2(most.X - least.X + Margin, most.Y - least.Y + Margin);
            fog.Color = fogColor;
            fogs[step.Key] = fog;
        }
    }

    public void SetFog(int maxOpenedStep)
    {
        foreach (var (step, fog) in fogs)
            fog.SceneObject.SetActive(step > maxOpenedStep);
    }

    public IEnumerator CoRemoveFog(int step)
    {
        if (!fogs.TryGetValue(step, out var fog))
            yield break;
        // Shown again first, in case SetFog has already hidden it.
        fog.SceneObject.SetActive(true);
        // A frame of 0.1 seconds takes off an eighth. The object may be destroyed between frames,
        // hence the null checks here and after the loop.
        for (var share = 1f; share > 0 && fog != null; share -= Time.Delta / FogSeconds)
        {
            fog.Color = fogColor.WithAlpha(fogColor.A * share);
            yield return null;
        }
        if (fog == null)
            yield break;
        fog.SceneObject.SetActive(false);
        // Back to full colour while hidden, so that SetFog can show it again.
        fog.Color = fogColor;
    }
}
