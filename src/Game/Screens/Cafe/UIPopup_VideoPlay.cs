/*
 * Offers the film that belongs to a piece of furniture and plays it on confirmation. SetData reads
 * the names of the video and its sound from the furniture's function parameters, and
 * OnClickConfirm quiets the cafe and hands them to UIVideoPlay. OnEnd then brings the cafe's
 * monologues and music back and frees the media.
 */
namespace Zorv.Screens;

/// <summary>The film that a piece of furniture shows. The cafe is silent while it runs.</summary>
public sealed class UIPopup_VideoPlay : UIBase
{
    [Bind] public Picture VideoTexture = null!;
    [Bind] public Label VideoLabel = null!;
    [Bind] public ZorvButton ConfirmButton = null!;

    private string videoName = "", audioName = "";

    protected override void OnCreate()
    {
        base.OnCreate();
        ConfirmButton.onClick.Add(OnClickConfirm);
    }

    public void SetData(long furnitureId)
    {
        DataManager.Need<CafeData>().TryGetFurniture(furnitureId, out var row);
        var parameters = row.IsEmpty ? [] : row.GetFunctionParameterArray();
        // Parameter 0 names the video and parameter 1 the sound. An unknown furniture or a short
        // array gives an empty name instead of an exception.
        videoName = parameters.ElementAtOrDefault(0) ?? "";
        audioName = parameters.ElementAtOrDefault(1) ?? "";
        UIService.SetUITexture(VideoTexture, $"UIs/01_Common/16_CafeItem/Photo_MovieCG/Photo_MovieCG_{furnitureId}", "");
        VideoLabel.Text = ScreenLooks.Localize($"PV_MOVIE_TITLE_{furnitureId}");
    }

    public void OnClickConfirm()
    {
        OnBack();
        if (UIManager.Instance.GetOpened<UICafe>() is UICafe cafe)
        {
            cafe.StopMonologueTimer();
            cafe.HideMonologueBubbles();
        }
        BGMPlayer.Instance.Stop();
        UIVideoPlay.OpenScenario(videoName, audioName, OnEnd, true, UIVideoPlay.CanNotTouchTypes.None);
    }

    /// <summary>
    /// Static, because this popup has been closed before the film starts. The cafe is looked up
    /// again, as it may be gone by the end.
    /// </summary>
    private static void OnEnd()
    {
        if (UIManager.Instance.GetOpened<UICafe>() is UICafe cafe)
        {
            cafe.OnMonologueFinish(0);
            cafe.PlayBGM();
        }
        MediaService.ClearMediaResources();
        AssetLoader.UnloadUnused();
    }

    public override void Sample()
    {
        SampleCafe.Fill();
        SetData(DataManager.Need<CafeData>().FurnitureExcels
            .First(static piece => piece.FurnitureFunctionType == FurnitureFunctionType.VideoPlay).Id);
    }
}
