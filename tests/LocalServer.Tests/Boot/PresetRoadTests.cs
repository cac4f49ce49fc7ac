/*
 * Drives the formation screen and its preset popup through one long scenario in which each step
 * builds on what the last one left in the account. A formation is imported into the first row,
 * copied to the second and renamed; two more renames must then fail, one by a server error and one
 * by its letters. At the end the second preset is used for the second team. Taps go to the
 * screens, while results are read from the rows, the formation or the account's first preset group
 * once the matching wait has ended.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>Formations that are kept, named and used again.</summary>
[Collection(World.Collection)]
public sealed class PresetRoadTests : PlayerAtHome
{
    /// <summary>
    /// Searched anew at each use and limited to active elements, so that an inactive one with the
    /// same myIndex can't be picked; First throws if no row fits.
    /// </summary>
    private static UIFormationPresetScrollViewElement Row(int index) =>
        The<UIPopup_Formation_Preset>().scrollView.UIElements.OfType<UIFormationPresetScrollViewElement>()
        .First(row => row.SceneObject.ActiveSelf && row.myIndex == index);

    private static EchelonPresetDB Kept(int index) => ZorvAccount.Instance.EchelonInfo.PresetGroupDBs[0][index]!;

    [Fact]
    public void A_formation_is_kept_copied_named_and_used()
    {
        GoHome();
        UIManager.Instance.OpenAsync<UIFormation>(static screen =>
            screen.Init(UIFormation.From.SubStage, 1011101, null, StageTopography.Street, null, -1, false));
        Await(IsReady);
        long[] before = Standing();
        The<UIFormation>().UIEchelonInfo.Tap("PresetButton");
        Await(Stands<UIPopup_Formation_Preset>);
        // Before anything is imported, the row must offer no way to use it.
        Assert.False(Row(0).formationButton.IsActive);
        Row(0).importButton.button!.Tap();
        Confirm<UIPopup_Formation_Notice>();
        Await(() => Kept(0).StrikerUniqueIds.SequenceEqual(before));

        Row(0).copyButton.button!.Tap();
        Row(1).pasteButton.button!.Tap();
        Await(() => Kept(1).StrikerUniqueIds.SequenceEqual(before));
        Row(1).editNameButton.Tap();
        Await(Stands<UIPopup_Formation_Notice>);
        The<UIPopup_Formation_Notice>().nameInput.Value = "Rain";
        Confirm<UIPopup_Formation_Notice>();
        Await(static () => Row(1).echelonNameLabel.Text == "Rain");
        // A refused name is none.
        game.Spoil = static asked => asked == Protocol.Echelon_PresetSave ? WireFault.Error(WebAPIErrorCode.EchelonPresetInvalidSave)
            : null;
        // While Spoil is set, each preset save is answered with the error, so this rename must end
        // in a system popup.
        Row(1).editNameButton.Tap();
        Await(Stands<UIPopup_Formation_Notice>);
        The<UIPopup_Formation_Notice>().nameInput.Value = "Snow";
        Confirm<UIPopup_Formation_Notice>();
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().Tap("ConfirmButton");
        // Lifted before the next rename, whose refusal must come from the letters alone.
        game.Spoil = static _ => null;
        Await(static () => !UIManager.Instance.IsOpened<UIPopup_System>() && UIManager.CanInputLayer.CanInput);
        // Nor is one in letters that a Japanese game lacks.
        var language = GameSetting.Language;
        GameSetting.Language = Language.Jp;
        Row(1).editNameButton.Tap();
        Await(Stands<UIPopup_Formation_Notice>);
        The<UIPopup_Formation_Notice>().nameInput.Value = "도서관";
        Confirm<UIPopup_Formation_Notice>();
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().Tap("ConfirmButton");
        // The setting is static and would otherwise stay Japanese for whatever runs next.
        GameSetting.Language = language;
        Await(static () => !UIManager.Instance.IsOpened<UIPopup_System>() && UIManager.CanInputLayer.CanInput);
        // Both refusals must have left the earlier name in the account.
        Assert.Equal("Rain", Kept(1).Label);
        The<UIPopup_Formation_Preset>().OnBack();
        Await(IsReady);

        // Students of the first team leave it for the second.
        The<UIFormation>().TabController.SetTab(1);
        // Tabs count from 0 and teams from 1, so tab 1 means team 2. IsReady alone could still
        // hold for the first team.
        Await(static () => IsReady() && The<UIFormation>().UIEchelonInfo.EchelonEntityId == 2);
        The<UIFormation>().UIEchelonInfo.Tap("PresetButton");
        Await(Stands<UIPopup_Formation_Preset>);
        Row(1).formationButton.button!.Tap();
        Await(static () => !UIManager.Instance.IsOpened<UIPopup_Formation_Preset>() && IsReady());
        Assert.Equal(before, Standing());
        // The empty team had no supporters.
        Await(static () => The<UIFormation>().supActionAnimation!.IsPlaying());
        Assert.True(ZorvAccount.Instance.EchelonInfo.GetEchelon(EchelonType.Adventure, 1).IsEmpty());
    }

    /// <summary>
    /// Waits until the popup is gone as well, so that the next step can't meet the same popup
    /// again.
    /// </summary>
    private void Confirm<T>() where T : UIBase
    {
        Await(Stands<T>);
        The<T>().Tap("okButton");
        Await(static () => !UIManager.Instance.IsOpened<T>());
    }

    private static bool IsReady() => Stands<UIFormation>() && The<UIFormation>().UIEchelonInfo is { Init: true, SavesRunning: 0 };

    /// <summary>
    /// One number for each position in order, 0 where nobody stands, so comparing two results
    /// checks the places and the gaps too.
    /// </summary>
    private static long[] Standing() =>
        [.. The<UIFormation>().UIEchelonInfo.Positions.Select(static position => position.Occupant?.UniqueId ?? 0)];
}
