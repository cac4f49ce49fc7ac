/*
 * Adds the routes of a built world to an application: static files below /content, two JSON
 * documents, a help redirect and two word lists. The documents are written anew for each request,
 * from its address and language, so a changed setting shows in the next answer.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.StaticFiles;
using Microsoft.Extensions.FileProviders;

namespace Zorv.LocalServer;

public static class ContentEndpoints
{
    /// <summary>Serves a built world: its files below /content, and the documents that lead there.</summary>
    public static WebApplication MapContent(this WebApplication app, string served, ContentDocuments documents)
    {
        // The file provider takes only an absolute path to a folder that exists, and throws
        // otherwise.
        app.UseStaticFiles(new StaticFileOptions
        {
            FileProvider = new PhysicalFileProvider(served),
            RequestPath = "/content",
            // Bundles and archives have endings that no table of types knows.
            ServeUnknownFileTypes = true,
            ContentTypeProvider = new FileExtensionContentTypeProvider(new Dictionary<string, string> { [".json"] = "application/json" }),
        });
        Answer("/server-info.json", request => Results.Text(documents.ServerInfo(Root(request)), "application/json"));
        Answer("/management.json",
            request => Results.Text(documents.Management(Root(request), LanguageOf(request)), "application/json"));
        // Where the settings of an account send players with questions.
        Answer("/help", static request => Results.Redirect($"/content/pages/help.{LanguageOf(request)}.html"));
        Answer("/words/{list}.csv", request => Words(served, request.RouteValues["list"] as string));
        return app;

        void Answer(string path, Func<HttpRequest, IResult> answer) =>
            app.MapGet(path, context => answer(context.Request).ExecuteAsync(context));
    }

    /// <summary>
    /// Links in the documents repeat the scheme, host and port that the client itself used, so they
    /// fit whatever port was bound.
    /// </summary>
    private static string Root(HttpRequest request) => $"{request.Scheme}://{request.Host}";

    /// <summary>
    /// Only the header's beginning counts: "ja-JP,ja" is Japanese, while "en,ja" or no header gives
    /// Korean.
    /// </summary>
    private static string LanguageOf(HttpRequest request) =>
        request.Headers.AcceptLanguage.ToString().StartsWith(ContentDocuments.Japanese, StringComparison.OrdinalIgnoreCase)
        ? ContentDocuments.Japanese : ContentDocuments.Korean;

    /// <summary>
    /// The name is compared with the two known lists before it becomes part of a path, so no other
    /// file can be asked for.
    /// </summary>
    private static IResult Words(string served, string? list) =>
        list is "blacklist" or "whitelist" && Path.Combine(served, "words", list + ".csv") is var path && File.Exists(path)
        ? Results.File(path, "text/csv") : Results.NotFound();
}
