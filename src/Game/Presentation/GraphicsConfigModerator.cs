namespace Zorv.Presentation;

/// <summary>Measures a new player's machine during the first battle. One that is too slow gets a smaller picture.</summary>
public sealed class GraphicsConfigModerator : Behaviour
{
    private const float frameCut = 20;

    private readonly List<float> deltaTimes = new(1800);

    protected override void Update()
    {
        if (Time.Scale > 0)
            deltaTimes.Add(Time.UnscaledDelta);
    }

    /// <summary>Once, when the battle is won.</summary>
    public void Moderate()
    {
        if (deltaTimes.Count >= 2 && EstimatedFrameRate(deltaTimes) < frameCut
            && DeviceSaveDataRepository.Instance.Contains<DeviceOption>())
        {
            var option = DeviceSaveDataRepository.Instance.Get<DeviceOption>();
            if (option.Resolution is Resolution.VeryHigh or Resolution.High or Resolution.Normal)
            {
                option.Resolution++;
                GraphicsManager.Instance.ApplyOptions(option);
                option.Save();
            }
        }
        Destroy(SceneObject);
    }

    /// <summary>From the faster half of the frames, without the fastest tenth.</summary>
    public static float EstimatedFrameRate(List<float> times)
    {
        times.Sort();
        var sum = 0f;
        for (var i = times.Count / 10; i <= times.Count / 2 - 2; i++)
            sum += times[i];
        return 1 / (sum / (times.Count * 0.5f));
    }
}
