<div
    style="position: absolute; width: 100%; height: 100%; background-color: rgba(250, 250, 250, 1)"
    on-up="up"
    on-move="move(e)"
>
    <div style="width: 100%; height: 100%; flex-direction: column; transform: translateY({{it.offset - 100}}px)">
        <widget id="top" w-tag="{{it.topWidget}}" ev-requstoffset="requestOffset(e)" ev-requstend="requstEnd">{{it.topProps}}</widget>
        <div style="position: relative; width: 100%; height: 100%">
            <widget id="content" w-tag="{{it.contentWidget}}" ev-scrolloverflow="scrollOverflow(e)" ev-loadend="loadEnd">{}</widget>
            {{if it2.rubberState}}<div style="position: absolute; width: 100%; height: 100%"></div>{{end}}
        </div>
        <widget id="bottom" w-tag="{{it.bottomWidget}}">{{it.bottomProps}}</widget>
    </div>
</div>
