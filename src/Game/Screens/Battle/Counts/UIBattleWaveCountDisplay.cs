/*
 * Two small displays that switch themselves on when they are given numbers and off when a wave
 * ends, so the next refresh brings them back.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>One number: how many enemies are left.</summary>
public sealed class UIBattleWaveCountDisplay : Behaviour
{
    [Bind] public Label countLabel = null!;

    public void RefreshWaveAliveCount(int count)
    {
        SceneObject.SetActive(true);
        countLabel.Text = count.ToString(CultureInfo.InvariantCulture);
    }

    public void OnEndWaveCommand() => SceneObject.SetActive(false);
}

/// <summary>Which wave it is, of how many.</summary>
public sealed class UIBattleWaveDisplay : Behaviour
{
    [Bind] public Label waveLabel = null!;

    public void Refresh(int current, int total)
    {
        SceneObject.SetActive(true);
        // Both numbers are printed as they come, so waves must be counted from one by the caller.
        waveLabel.Text = string.Create(CultureInfo.InvariantCulture, $"{current}/{total}");
    }

    public void OnEndWaveCommand() => SceneObject.SetActive(false);
}
