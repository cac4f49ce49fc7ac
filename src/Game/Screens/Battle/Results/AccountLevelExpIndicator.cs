/*
 * Draws the account's level and experience and animates what a battle has added. SetData stores
 * one account state as both old and new and draws it at once. Play reads the present account,
 * splits the gain into a base part and a bonus, and starts CoPlay, which redraws through
 * SetLevelExp frame by frame. SetData therefore has to run before the account is updated and Play
 * after it, or there is no difference to show.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// The player's level on a result screen. `SetData` shows it as it was before the answer, `Play` lets it rise to what it is now.
/// </summary>
public sealed class AccountLevelExpIndicator : Behaviour
{
    public float gaugePlayTime = 1.2f;
    [Bind] public Label levelLabel = null!;
    [Bind] public Label nameLabel = null!;
    [Bind] public Label expLabel = null!;
    [Bind] public Label expGaugeLabel = null!;
    [Bind] public Slider expSlider = null!;
    [Bind] public SceneObject expTweensRoot = null!;
    [Bind] public SceneObject normalLevelExp = null!;
    [Bind] public SceneObject maxLevelExp = null!;
    [Bind] public SceneObject bonusExpObject = null!;
    [Bind] public Label bonusExpLabel = null!;

    private Tween[]? expTweens;
    private long bonusExp, apCost;

    public int OldLevel { get; private set; }

    public int NewLevel { get; private set; }

    public long OldExp { get; private set; }

    public long NewExp { get; private set; }

    public bool IsLevelUp => OldLevel != NewLevel;

    private static AccountExpInfoData Levels => DataManager.Need<AccountExpInfoData>();

    public void SetData(AccountInfo? accountInfo, long baseExp, long bonusExp)
    {
        SetAccountData(accountInfo);
        apCost = baseExp;
        this.bonusExp = bonusExp;
    }

    public void SetData(AccountInfo? accountInfo, BattleTypes battleType, long stageId, long playCount)
    {
        SetAccountData(accountInfo);
        Utility.TryGetStageEnterAp(battleType, stageId, out apCost);
    }

    private void SetAccountData(AccountInfo? accountInfo)
    {
        if (accountInfo == null)
            return;
        // A rise that is still running would draw over the state set below.
        StopAllRoutines();
        OldLevel = accountInfo.Level;
        NewLevel = accountInfo.Level;
        OldExp = accountInfo.Exp;
        NewExp = accountInfo.Exp;
        nameLabel.Text = Label.Unmarked(accountInfo.Nickname);
        SetLevelExp(OldLevel, OldExp, clear: true);
    }

    private void SetLevelExp(int level, long exp, bool clear)
    {
        levelLabel.Text = $"{level}";
        if (Levels.TryGetValue(level, out var row))
        {
            ShowMaximum(level, exp);
            expGaugeLabel.Text = $"{exp}/{row.Exp}";
            // A level whose row asks for no experience shows a full gauge, which also avoids
            // dividing by zero.
            expSlider.Value = row.Exp <= 0 ? 1 : (float)exp / row.Exp;
        }
        if (!clear)
            return;
        expLabel.Text = "";
        bonusExpObject.SetActive(false);
    }

    private void ShowMaximum(int level, long exp)
    {
        var isMaximum = Levels.IsMaxLevelExp(level, exp);
        normalLevelExp.SetActive(!isMaximum);
        maxLevelExp.SetActive(isMaximum);
    }

    public void Play()
    {
        var account = ZorvAccount.Instance.AccountInfo;
        NewLevel = account.Level;
        NewExp = account.Exp;
        var gained = Levels.GetExpDiff(OldLevel, OldExp, NewLevel, NewExp);
        // What goes beyond apCost counts as bonus. With a gain of 15 and an apCost of 10 the bonus
        // is 5, and CoPlay writes +10 beside it; with a gain of 8 there is no bonus and CoPlay
        // writes +8.
        bonusExp = Math.Max(0, gained - apCost);
        bonusExpObject.SetActive(bonusExp > 0);
        bonusExpLabel.Text = $"+{bonusExp}";
        expTweens ??= [.. expTweensRoot.GetComponentsInChildren<Tween>(includeInactive: true)];
        foreach (var tween in expTweens)
        {
            tween.ResetToBeginning();
            tween.Enabled = false;
        }
        if ((OldLevel, OldExp) != (NewLevel, NewExp) && SceneObject.ActiveInHierarchy)
            StartRoutine(CoPlay(gained));
    }

    /// <summary>At one speed through all levels. It ends on the exact new state, and never beyond the last level.</summary>
    private IEnumerator CoPlay(long gained)
    {
        foreach (var tween in expTweens!)
            tween.PlayForward();
        expLabel.Text = gained > 0 ? $"+{gained - bonusExp}" : "";
        // The step grows with the gain, so small and large gains both take about gaugePlayTime
        // seconds. The floor of 0.01 keeps a zero play time from dividing by zero.
        for (var shown = 0f; shown < gained; shown += Time.Delta * gained / Math.Max(0.01f, gaugePlayTime))
        {
            var (level, exp) = (OldLevel, (long)shown + OldExp);
            // Turns the running total into a level and its remainder. From level 12 with 60, if
            // that level needs 100 and 45 are shown, 105 becomes level 13 with 5.
            while (level < NewLevel && Levels.TryGetValue(level, out var row) && exp >= row.Exp)
            {
                exp -= row.Exp;
                level++;
            }
            SetLevelExp(level, exp, clear: false);
            yield return null;
        }
        SetLevelExp(NewLevel, NewExp, clear: false);
    }
}
