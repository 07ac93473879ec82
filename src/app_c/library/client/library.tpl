<div class="cover below">
    <app_c-close-close isGradients="{{true}}" ev-closePage="closePage"></app_c-close-close>
    <div id="panel" class="page" w-class="panel">
        <div class="ribbon"><span class="on_blue">图书馆</span></div>
        <div w-class="count" class="row">
            <img src="shuben_hei" w-class="books" />
            <span class="text">已收集</span><span class="number" w-class="amount">{{it2.collected}}</span>
        </div>
        <div scroll_path="y" w-class="list">
            <div w-class="boards">
                {{for i, board of it2.boards}}
                <div w-did="{{i}}" w-class="board">
                    <div w-class="plank"></div>
                    {{for book of board}}
                    <div w-did="{{book.index}}" w-class="book" class="column" on-tap="openBook({{book.index}})">
                        <img src="{{book.picture}}" w-class="{{book.isCollected || book.isOpen ? 'cover_page' : 'cover_page closed'}}" />
                        <span class="number" w-class="name">{{book.name}}</span>
                        {{if book.isCollected}}
                        <img src="library_yinzhang_shouji" w-class="stamp" />
                        {{elseif book.isOpen}}
                        <div class="row" w-class="price">
                            <img src="tb_money" w-class="coin" /><span class="number" w-class="cost">{{book.price}}</span>
                        </div>
                        {{else}}
                        <div class="row" w-class="price"><img src="lock" w-class="coin" /><span class="text">未解锁</span></div>
                        {{end}}
                        {{if it.newbiePointer && book.index === 0}}
                        <app_c-red_dot-arrowTips-arrowTips w-class="arrow" style="transform: rotate(255deg)"></app_c-red_dot-arrowTips-arrowTips>
                        {{end}}
                    </div>
                    {{end}}
                </div>
                {{end}}
            </div>
        </div>
        <img src="close" class="corner" on-tap="closePage" />
    </div>
</div>
