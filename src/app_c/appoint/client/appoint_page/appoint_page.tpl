<div class="cover below">
    <app_c-close-close isGradients="{{true}}" ev-closePage="closePage"></app_c-close-close>
    <div id="panel" class="page" w-class="panel" ev-unlock="closePage" ev-close="closeNewbiePage">
        <div class="ribbon"><span class="on_blue">知识</span></div>
        <div class="row" w-class="total">
            <img src="shuben_hei" w-class="books" />
            <span class="text">本学期知识值：</span>
            <span class="number" w-class="amount">{{it.totalKnow}}</span>
        </div>
        <div scroll_path="y" enabled="{{!it2.isFixed}}" w-class="list">
            <div w-class="rows">
                {{for i, room of it.classRoomList}}
                <app_c-appoint-client-appoint_page-appoint_item-appoint_item w-did="{{i}}" idx="{{i}}" info="{{room}}"></app_c-appoint-client-appoint_page-appoint_item-appoint_item>
                {{end}}
            </div>
        </div>
        <app_c-btn-btnbg w-class="recruit" btnname="zybth_dismissal_yellow" txt="招聘老师" fontSize="{{50}}" ev-click="recruitTea"></app_c-btn-btnbg>
        <img src="close" class="corner" on-tap="closePage" />
    </div>
</div>
