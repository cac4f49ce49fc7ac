using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>How the world raid writes health and time.</summary>
internal static class WorldRaidTexts
{
    public static string Number(long value) => Math.Max(0, value).ToString("#,0", CultureInfo.InvariantCulture);

    public static float Share(long health, long whole) => whole <= 0 ? 0 : Math.Clamp((float)((double)health / whole), 0, 1);

    /// <summary>Tenths that are cut off, not rounded. A living boss has a tenth left.</summary>
    public static string Rate(long health, long whole)
    {
        var tenths = whole <= 0 || health <= 0 ? 0 : Math.Max(1, (long)((Int128)health * 1000 / whole));
        return string.Create(CultureInfo.InvariantCulture, $"{tenths / 10}.{tenths % 10}%");
    }

    /// <summary>Whole days, or the clock of the last one.</summary>
    public static string Remaining(TimeSpan left) => left.Days > 0 ? ScreenLooks.Localize("UI_WORLDRAIDLOBBY_BOSSTIMELIMIT", left.Days)
        : RaidTexts.Clock(left < TimeSpan.Zero ? TimeSpan.Zero : left);

    /// <summary>How long a boss stays: written when it changes, until his time is over.</summary>
    public static IEnumerator CoRemainTimer(Label label, WorldRaidSeasonInfo season, long groupId)
    {
        while (season.FindBoss(groupId) is WorldRaidBossGroup boss)
        {
            var left = boss.EliminateTime - ServerClock.Now;
            label.Text = Remaining(left);
            if (left < TimeSpan.Zero)
                yield break;
            yield return left.Days > 0 ? new WaitRealSeconds((float)(left - TimeSpan.FromDays(left.Days)).TotalSeconds + 1) : WaitRealSeconds.One;
        }
    }

    /// <summary>Shows by one of four signs how many have fought a boss.</summary>
    public static void ShowCrowd(long participants, params ReadOnlySpan<SceneObject> signs)
    {
        var constants = ConstData.CombatData;
        long[] bounds = [constants.WORLDBOSSBATTLELITTLE, constants.WORLDBOSSBATTLEMIDDLE, constants.WORLDBOSSBATTLEHIGH,
            constants.WORLDBOSSBATTLEVERYHIGH];
        var shown = bounds.Count(bound => participants > bound) - 1;
        for (var i = 0; i < signs.Length; i++)
            signs[i].SetActive(i == shown);
    }
}
